/*
 * Builds objects from JSON in two stages. The constructor parses the text, creates the objects
 * with Make, then lets Prepare find the target of each member and add the missing components. Fill
 * sets the values later, when the targets of references exist, and finally reports references that
 * new components lack. Entries and parts hold pointers and views into text_, so it has to stay
 * unchanged as long as they are used. BuildScene runs both stages in a sleeping scene and then
 * hands its objects over.
 */
#include "engine/scene/object_file.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <ranges>
#include <span>

#include "engine/base/log.h"
#include "engine/base/spelling.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "engine/scene/copying.h"
#include "engine/scene/layers.h"
#include "engine/scene/template.h"

namespace engine {

namespace {

// ---- Fields of the object itself ----

// Returns the given place with the numbers that the file has. [x, y] doesn't change z.
Vec3 ReadPlace(Reader& in, Vec3 place) {
    // [5, 7] turns (1, 2, 3) into (5, 7, 3). A list of another length changes nothing.
    if (!in.IsList() || in.Size() < 2 || in.Size() > 3) return in.Report("expected [x, y] or [x, y, z]"), place;
    in.At(0).Get(place.x);
    in.At(1).Get(place.y);
    if (in.Size() == 3) in.At(2).Get(place.z);
    return place;
}

struct OwnField {
    std::string_view key;
    void (*read)(Object& object, Reader& in);
};
constexpr OwnField kOwnFields[] = {
    {"name",
     [](Object& object, Reader& in) {
         if (!in.Text().empty()) object.SetName(std::string(in.Text()));
     }},
    {"tag", [](Object& object, Reader& in) { object.SetTag(std::string(in.Text())); }},
    {"layer",
     [](Object& object, Reader& in) {
         Layer layer{object.Layer()};
         Codec<Layer>::Read(layer, in);
         object.SetLayer(layer.number, true);
     }},
    {"active",
     [](Object& object, Reader& in) {
         bool active = true;
         if (in.Get(active)) object.SetActive(active);
     }},
    {"position", [](Object& object, Reader& in) { object.SetLocalPosition(ReadPlace(in, object.LocalPosition())); }},
    {"angle",
     [](Object& object, Reader& in) {
         // A single number turns around z. A list starts from zero instead of the present angles,
         // so [10, 20] sets z to 0.
         Vec3 angles;
         if (in.IsNumber())
             in.Get(angles.z);
         else
             angles = ReadPlace(in, angles);
         object.SetLocalAngles(angles);
     }},
    {"scale",
     [](Object& object, Reader& in) {
         // 2 gives (2, 2, 2). A list of two numbers keeps the present z.
         Vec3 scale = object.LocalScale();
         if (in.IsNumber() && in.Get(scale.x))
             scale = {scale.x, scale.x, scale.x};
         else
             scale = ReadPlace(in, scale);
         object.SetLocalScale(scale);
     }},
};

const OwnField* FindOwnField(std::string_view key) {
    const auto* found = std::ranges::find(kOwnFields, key, &OwnField::key);
    return found == std::end(kOwnFields) ? nullptr : found;
}

// These keys create objects, before any fields are set.
constexpr std::string_view kTemplate = "template", kChildren = "children";

bool IsComponent(std::string_view key) {
    return key != kTemplate && key != kChildren && key.find('/') == key.npos && !FindOwnField(key);
}

const TypeInfo* FindComponentType(std::string_view name) {
    return FindType<Component>(name == "rect" ? "RectTransform" : name);
}

// Returns why there may be no component with this name, for the end of a message.
std::string ReasonFor(std::string_view missing) {
    std::vector<std::string_view> known;
    for (const TypeInfo* type : TypeRegistry::Instance().All())
        if (type->IsA(TypeOf<Component>()) && !type->IsAbstract()) known.push_back(type->Name());
    const std::string meant = DidYouMean(missing, known);
    return meant.empty() ? ". Is REGISTER missing in its .cpp?" : meant;
}

// Splits "Panel/Label/Text.size": returns "Panel/Label", the path of the object, and leaves "Text.size" in `key`.
std::string_view TakePath(std::string_view& key) {
    // The last slash splits, so that the path may have several steps. Both parts are views into
    // the caller's text.
    const size_t slash = key.rfind('/');
    const std::string_view path = slash == key.npos ? "" : key.substr(0, slash);
    if (slash != key.npos) key.remove_prefix(slash + 1);
    return path;
}

// ---- References ----

class FileResolver final : public SceneResolver {
public:
    FileResolver(const Object& from, std::span<Object* const> roots) : from_(from), roots_(roots) {}

    Object* Find(std::string_view path) const override {
        constexpr std::string_view in_template = "template:";
        if (path.starts_with(in_template)) return Template::Load(path.substr(in_template.size()));
        if (path == ".") return const_cast<Object*>(&from_);
        if (path.starts_with('/')) return FromTop(path.substr(1));
        // The nearest match wins. From Shop/Buy, "Shop/Panel" fails below Buy and by Buy's own
        // name; one step up, Enter matches "Shop" and looks for "Panel" below it.
        for (const Object* scope = &from_; scope; scope = scope->Parent()) {
            if (Object* found = scope->Child(path)) return found;
            if (Object* found = Enter(scope, path)) return found;
        }
        return FromTop(path);
    }

private:
    // Finds an object by a path that begins with the name of `object` itself. Null if it begins with another name.
    static Object* Enter(const Object* object, std::string_view path) {
        const size_t slash = path.find('/');
        if (object->Name() != path.substr(0, slash)) return nullptr;
        return slash == path.npos ? const_cast<Object*>(object) : object->Child(path.substr(slash + 1));
    }
    Object* FromTop(std::string_view path) const {
        // Of several roots with the same name, the first that has the whole path is taken.
        for (const Object* root : roots_)
            if (Object* found = Enter(root, path)) return found;
        return nullptr;
    }

    const Object& from_;
    std::span<Object* const> roots_;
};

}  // namespace

// ---- Objects and components ----

ObjectFile::ObjectFile(std::string_view text, std::string source, std::string name, Scene& scene)
    : text_(ParseAsset(text, source)), source_(std::move(source)), name_(std::move(name)), scene_(scene) {
    // Without valid JSON there are no entries, so Fill does nothing and IsReadable is false.
    if (!text_) return;
    if (text_->is_array())
        MakeChildren(*text_, nullptr);
    else
        Make(*text_, nullptr);
    // Only now do the children exist that keys such as "Panel/Label/Text.size" may name. Parents
    // come first in entries_, so a child's own values are set after those that its parent gives by
    // path, and win over them.
    for (const Entry& entry : entries_)
        for (size_t member = 0; member < entry.text->size(); ++member) Prepare(entry, member);
}

ObjectFile::~ObjectFile() = default;

void ObjectFile::MakeChildren(const Json& list, Object* parent) {
    if (!list.is_array()) return Report(parent, "\"children\" is a list: [{...}, {...}]");
    for (const Json& text : list) Make(text, parent);
}

void ObjectFile::Make(const Json& text, Object* parent) {
    if (!text.is_object()) return Report(parent, "expected an object: { \"name\": ... }");
    const auto used = text.find(kTemplate);
    const Object* original = nullptr;
    if (used != text.end()) {
        const std::string path = used->is_string() ? used->get<std::string>() : "";
        const bool exists = Template::Exists(path);
        if (exists) original = Template::Part(path);
        // The object is still created, without its template, so that the rest of its text can be
        // used.
        if (!original)
            Report(parent, "the template '" + path + (exists ? "' is damaged, or uses itself" : "' doesn't exist"));
    }
    std::string name = NameOf(text, original);
    Object* object = parent ? Object::Create(std::move(name), parent) : Object::Create(std::move(name), scene_);
    if (!parent) roots_.push_back(object);
    if (original) {
        // Comes before the loop below, whose paths may lead to children of the template. Run
        // leaves the active flag of the top object alone, so it is copied separately.
        Copying(*original, *object).Run();
        object->SetActive(original->ActiveSelf());
    }
    entries_.push_back({object, &text});
    for (const auto& [full_key, value] : text.items()) {
        std::string_view key = full_key;
        const std::string_view path = TakePath(key);
        if (key != kChildren) continue;
        // A path that leads nowhere is skipped here; Prepare reports it if that is still so.
        if (Object* owner = path.empty() ? object : object->Child(path)) MakeChildren(value, owner);
    }
}

// The order is: a name in the file, the template's, the file's own for a single top object, the
// first component key, "Object". So { "rect": {}, "Image": {} } below a parent is called Image.
std::string ObjectFile::NameOf(const Json& text, const Object* original) const {
    const auto given = text.find("name");
    if (given != text.end() && given->is_string()) return given->get<std::string>();
    if (original) return original->Name();
    if (&text == text_.get()) return name_;
    for (const auto& [key, value] : text.items())
        if (IsComponent(key) && key != "rect") return key;
    return "Object";
}

void ObjectFile::Prepare(const Entry& entry, size_t member) {
    // The index is the place of the member in the JSON object, and Fill passes the same one to
    // Reader::At.
    const auto& [full_key, value] = entry.text->get_ref<const Json::object_t&>().begin()[long(member)];
    std::string_view key = full_key;
    const std::string_view path = TakePath(key);
    Object* object = path.empty() ? entry.object : entry.object->Child(path);
    if (!object) return Report(entry.object, "it has no child '" + std::string(path) + "'");
    if (key == kTemplate || key == kChildren) return;

    Part part{&entry, member, object, key, {}};
    if (!FindOwnField(key)) {
        const std::string_view name = key.substr(0, key.find('.'));
        part.type = FindComponentType(name);
        if (!part.type) return Report(object, "there is no component '" + std::string(name) + "'" + ReasonFor(name));
        AddComponents(part, value);
    }
    parts_.push_back(std::move(part));
}

// Uses the components that the object already has, and adds those that are missing. Null removes them instead.
void ObjectFile::AddComponents(Part& part, const Json& value) {
    // Matches the exact class, so a component of a derived class doesn't count.
    for (const auto& owned : part.object->Components()) {
        Component& component = *owned;
        if (typeid(component) == part.type->Id()) part.components.push_back(&component);
    }
    // "Shadow": null removes the component, but "Button.clicked": null is a value for the field.
    const bool is_field = part.key.find('.') != part.key.npos;
    if (value.is_null() && !is_field) {
        for (Component* component : part.components) component->Destroy();
        // With no components left in the part, Fill has nothing to set.
        part.components.clear();
        return;
    }
    // One component and a list of three give two new ones. A list for a single field is that
    // field's value, so it needs just one component.
    const size_t count = value.is_array() && !is_field ? value.size() : 1;
    while (part.components.size() < count) {
        part.components.push_back(AddByType(*part.object, *part.type));
        added_.emplace_back(part.components.back(), part.type);
    }
    // If the object has more components than the text describes, this part leaves the others as
    // they are.
    part.components.resize(count);
}

// ---- Fields ----

void ObjectFile::Fill(bool complete) {
    for (const Part& part : parts_) Fill(part, complete);
    if (complete) ReportMissing();
}

void ObjectFile::Fill(const Part& part, bool complete) {
    // Made for each part, because paths are searched from the part's object: for "Label/Text.text"
    // that is Label, not the entry's object.
    FileResolver resolver(*part.object, roots_);
    DataContext context{.format = DataFormat::Scene,
                        .source = source_ + ": " + part.entry->object->Path(),
                        .resolver = &resolver,
                        .complete = complete};
    const Reader object(*part.entry->text, context);
    Reader value = object.At(part.member);
    if (const OwnField* field = FindOwnField(part.key)) return field->read(*part.object, value);

    const size_t dot = part.key.find('.');
    if (dot != part.key.npos) {
        const std::string_view name = part.key.substr(dot + 1);
        const Field* field = part.type->FindField(name);
        if (!field)
            return value.Report(part.type->NoSuchFieldMessage() +
                                DidYouMean(name, std::views::transform(part.type->Fields(), &Field::key)));
        // front() exists: AddComponents provides one component for a key with a dot, even if the
        // value is null.
        return field->Read(WholeObject(part.components.front()), value);
    }
    // A text counts as one component, so front() exists here too.
    if (value.IsText() && part.type->MainField())
        return part.type->MainField()->Read(WholeObject(part.components.front()), value);
    // The list has one item for each component, since AddComponents sized the part by it. For null
    // the loop doesn't run, as the components were removed.
    for (size_t i = 0; i < part.components.size(); ++i) {
        void* component = WholeObject(part.components[i]);
        if (value.IsList()) {
            Reader item = value.At(i);
            part.type->ReadPart(component, item);
        } else {
            part.type->ReadPart(component, value);
        }
    }
}

// Reports the references that the new components lack. A component from a template was checked there.
void ObjectFile::ReportMissing() const {
    // Fields that the file mentions are left out: null there means that none is wanted, and a path
    // that leads nowhere was reported when it was read.
    for (const auto& [component, type] : added_)
        for (const Field& field : type->Fields())
            if (field.IsMissing(WholeObject(component)) && !Mentions(component, field))
                Report(component->GetObject(), std::string(type->Name()) + ": " + field.MissingMessage());
}

// Returns whether the file has the field, as in "Shop": {"Button": null}, "Shop.Button": null or "Shop": "Button".
bool ObjectFile::Mentions(const Component* component, const Field& field) const {
    return std::ranges::any_of(parts_, [&](const Part& part) {
        const auto owner = std::ranges::find(part.components, component);
        if (owner == part.components.end()) return false;
        const size_t dot = part.key.find('.');
        if (dot != part.key.npos) return part.key.substr(dot + 1) == field.key;
        const Json* value = &part.entry->text->get_ref<const Json::object_t&>().begin()[long(part.member)].second;
        // The second component belongs to the second item, and so on.
        if (value->is_array()) value = &(*value)[size_t(owner - part.components.begin())];
        // A text alone sets the main field, so it mentions no other.
        return value->is_string() ? part.type->MainField() == &field : value->contains(field.key);
    });
}

void ObjectFile::Report(const Object* object, std::string_view problem) const {
    Log(LogLevel::Warning, "Data", source_ + ": " + (object ? object->Path() + ": " : "") + std::string(problem));
}

// ---- Scenes ----

bool BuildScene(std::string_view name, Scene& scene) {
    const std::string path = "scenes/" + std::string(name) + ".json";
    // A missing file isn't logged here: the caller learns of it from the result.
    if (!Package().Exists(path)) return false;
    const FileContent content = Package().Read(path);
    if (!content) return LogError(content.text), false;
    // Objects are built and filled here, so that none of them wakes before its fields are set.
    Scene sleeping{std::string(name)};
    ObjectFile file(content.bytes, path, std::string(name), sleeping);
    file.Fill();
    scene.TakeOver(sleeping);
    return file.IsReadable();
}

// Registers BuildScene while static variables are initialized; the comma operator makes the result
// true.
static const bool scenes_known = (Scene::AddSource(BuildScene), true);

}  // namespace engine
