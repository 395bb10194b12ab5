#pragma once
// The files that describe objects: a template (assets/templates) holds one, a scene (assets/scenes) a list of them.
//
//   {
//       "name": "Shop",                                      // default: that of the template, file or first component
//       "tag": "Screen", "layer": "UI", "active": false,
//       "position": [0, 20], "angle": 15, "scale": 2,        // also [x, y, z]
//       "rect": { "dock": "Fill" },                          // short for RectTransform
//       "Image": { "sprite": "round:24 #1b2a4a" },           // every other key is a component, with its fields;
//       "Button": "Shop.Hide",                               // a text alone sets the first of its own fields
//       "SoundSource": [{ "clip": "a" }, { "clip": "b" }],   // a list stands for several of one type
//       "children": [
//           // A template with changes. They can name its children by path, and single fields:
//           { "template": "button", "name": "Close", "Label/Text.text": "Close", "Button.clicked": "Shop.Hide" },
//           { "template": "button", "name": "Buy", "Icon/active": false, "Shadow": null }  // null removes a component
//       ]
//   }
//
// For references see reference.h, for calls bound_call.h, for sprites draw/sprite.h. What can't be used is logged, with
// its file and object, and so is a reference that is missing; the rest is still loaded. But nothing is loaded from
// invalid JSON.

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
    // Creates the objects and their components in a scene that isn't awake yet. `source` names the file in messages.
    // If the file isn't a list, its object is called `name`, unless the file gives it a name or a template.
    ObjectFile(std::string_view text, std::string source, std::string name, Scene& scene);
    ~ObjectFile();

    bool IsReadable() const { return text_ != nullptr; }
    const std::vector<Object*>& Roots() const { return roots_; }

    // Sets the fields. Call it once everything that they may refer to exists. Missing references are reported, unless the
    // text needn't be complete.
    void Fill(bool complete = true);

private:
    struct Entry {
        Object* object;
        const Json* text;
    };
    // A member of an entry that sets something: a field of an object, a component, or a single field of a component.
    struct Part {
        const Entry* entry;
        size_t member;
        Object* object;
        std::string_view key;  // of that member, without the path to the object
        std::vector<Component*> components;
        const TypeInfo* type = nullptr;
    };

    void Make(const Json& text, Object* parent);
    void MakeChildren(const Json& list, Object* parent);
    std::string NameOf(const Json& text, const Object* original) const;
    void Prepare(const Entry& entry, size_t member);
    void AddComponents(Part& part, const Json& value);
    void Fill(const Part& part, bool complete);
    void ReportMissing() const;
    bool Mentions(const Component* component, const Field& field) const;
    void Report(const Object* object, std::string_view problem) const;

    std::unique_ptr<Json> text_;
    std::string source_, name_;
    Scene& scene_;
    std::vector<Object*> roots_;
    std::deque<Entry> entries_;  // parents first
    std::vector<Part> parts_;
    std::vector<std::pair<Component*, const TypeInfo*>> added_;  // components that no template has
};

// Fills a scene from assets/scenes/<name>.json. The objects wake together, after all of them exist: immediately if the
// scene is awake, otherwise with it. Returns false if the file doesn't exist or can't be read. Scene::Load calls this.
bool BuildScene(std::string_view name, Scene& scene);

}  // namespace engine
