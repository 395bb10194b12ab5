/*
 * Stores curves and colour gradients as lists of keys. Reading accepts short forms and fills in
 * what they leave out, slopes for a curve and times for a gradient, while writing gives every key
 * in full.
 */
#include "engine/data/curve_fields.h"

namespace engine {

// ---- Curves ----

void Codec<Curve>::Read(Curve& curve, Reader& in) {
    // Old keys go first, even if the input then proves wrong. A single number makes a curve of one
    // key with that value.
    curve.keys.clear();
    if (in.IsNumber()) {
        in.Get(curve.keys.emplace_back().value);
        return;
    }
    std::vector<std::vector<float>> keys;
    Codec<std::vector<std::vector<float>>>::Read(keys, in);
    for (size_t i = 0; i < keys.size(); ++i) {
        std::vector<float>& key = keys[i];
        if (key.size() != 2 && key.size() != 4) return in.Report("a key is [time, value] or [time, value, in, out]");
        // The slope of the straight line from one key to the next, or 0 if there is no next key or
        // its time isn't later, which also avoids dividing by zero. The next key's size is tested
        // because the loop hasn't checked it yet.
        const auto slope_from = [&](size_t from) {
            if (from + 1 >= keys.size() || keys[from + 1].size() < 2 || keys[from + 1][0] <= keys[from][0]) return 0.0f;
            return (keys[from + 1][1] - keys[from][1]) / (keys[from + 1][0] - keys[from][0]);
        };
        // For [[0, 0], [2, 1], [3, 4]], the middle key gets in = 1 / 2 = 0.5 and out = 3 / 1 = 3.
        // The first key's in and the last key's out are 0.
        if (key.size() == 2) key.insert(key.end(), {i > 0 ? slope_from(i - 1) : 0, slope_from(i)});
        curve.keys.push_back({key[0], key[1], key[2], key[3]});
    }
}

void Codec<Curve>::Write(const Curve& curve, Writer& out) {
    std::vector<std::vector<float>> keys;
    for (const Curve::Key& key : curve.keys) keys.push_back({key.time, key.value, key.in, key.out});
    Codec<std::vector<std::vector<float>>>::Write(keys, out);
}

// ---- Gradients ----

void Codec<ColorGradient>::Read(ColorGradient& gradient, Reader& in) {
    gradient = {};
    if (in.IsNull()) return;
    if (!in.IsList()) return in.Report("expected a list of colours");
    for (size_t i = 0; i < in.Size(); ++i) {
        Reader key = in.At(i);
        // Colours without times are spread evenly from 0 to 1: three get 0, 0.5 and 1. A lone
        // colour gets 0.
        float time = in.Size() > 1 ? float(i) / float(in.Size() - 1) : 0;
        Color color;
        // Two items can only be [time, colour], since a colour written as a list has four numbers.
        if (key.IsList() && key.Size() == 2) {
            key.At(0).Get(time);
            Reader second = key.At(1);
            Codec<Color>::Read(color, second);
        } else {
            Codec<Color>::Read(color, key);
        }
        gradient.colors.push_back({time, color});
        gradient.alphas.push_back({time, color.a});
    }
}

void Codec<ColorGradient>::Write(const ColorGradient& gradient, Writer& out) {
    out.StartList(gradient.colors.size());
    for (const ColorGradient::ColorKey& key : gradient.colors) {
        Writer item = out.Item();
        item.StartList(2);
        item.Item().Put(key.time);
        Writer color = item.Item();
        Codec<Color>::Write(gradient.At(key.time), color);
    }
}

}  // namespace engine
