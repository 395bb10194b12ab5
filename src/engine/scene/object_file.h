#pragma once
// The files that describe objects: a template (assets/templates) holds one, a scene (assets/scenes) a list of them.
//
//   {
//       "name": "Shop",                                      // when missing: that of the template, the file or ...
//       "tag": "Screen", "layer": "UI", "active": false,
//       "position": [0, 20], "angle": 15, "scale": 2,        // also [x, y, z]
//       "rect": { "dock": "Fill" },                          // short for RectTransform
//       "Image": { "sprite": "round:24 #1b2a4a" },           // every other word is a component, with its fields;
//       "Button": "Shop.Hide",                               // a text alone is the first of its own fields
//       "SoundSource": [{ "clip": "a" }, { "clip": "b" }],   // a list is several of one kind
//       "children": [
//           // A template, with changes. They reach into it by path, and can name a single field:
//           { "template": "button", "name": "Close", "Label/Text.text": "Close", "Button.clicked": "Shop.Hide" },
//           { "template": "button", "name": "Buy", "Icon/active": false, "Shadow": null }  // which removes it
//       ]
//   }
//
// What references look like is in reference.h, calls in bound_call.h, sprites in draw/sprite.h. What can't be
// used gives a log line that names file, object and field, and the rest goes on.

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/scene.h"
#include "engine/data/describe.h"

namespace engine {

class ObjectFile {
public:
    // Makes the objects and their components in a sleeping scene. `source` names the file in messages, `name` an
    // object at the top that has none.
    ObjectFile(std::string_view text, std::string source, std::string name, Scene& scene);
    ~ObjectFile();

    bool IsReadable() const { return text_ != nullptr; }
    const std::vector<Object*>& Roots() const { return roots_; }

    void Fill();  // the fields: once everything that they may refer to is there

private:
    struct Entry {
        Object* object;
        const Json* text;
    };
    // One member of an entry that sets something: a field of an object, a component, or one field of that.
    struct Part {
        const Entry* entry;
        size_t member;
        Object* object;
        std::string_view what;  // without the path to the object
        std::vector<Component*> components;
        const TypeInfo* type = nullptr;
    };

    void Make(const Json& text, Object* parent);
    void MakeChildren(const Json& list, Object* parent);
    std::string NameOf(const Json& text, const Object* original) const;
    void Prepare(const Entry& entry, size_t member);
    void AddComponents(Part& part, const Json& value);
    void Fill(const Part& part);
    void Report(const Object* object, std::string_view problem) const;

    std::unique_ptr<Json> text_;
    std::string source_, name_;
    Scene& scene_;
    std::vector<Object*> roots_;
    std::deque<Entry> entries_;  // parents first
    std::vector<Part> parts_;
};

// Fills a scene from assets/scenes/<name>.json. Its objects wake together when all are there, at once if the scene is
// awake. False when there is no such file, or it can't be read. Scene::Load comes here by itself.
bool BuildScene(std::string_view name, Scene& scene);

}  // namespace engine
