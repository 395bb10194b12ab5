#pragma once
// A choice among several options: shows the chosen one, and a list of all of them when it is tapped. The list uses the
// text style of the label, but in white.

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace engine {

class Dropdown : public Control, public IClickHandler {
public:
    struct Option {
        std::string text;
        Sprite picture;
        DESCRIBE(Option, fields(text, picture))
    };
    ControlEvent<int> Changed;  // raised when the value differs from before, also when code sets it

    const std::vector<Option>& Options() const { return options_; }
    void SetOptions(const std::vector<Option>& options);
    int Value() const { return value_; }  // index of the chosen option
    void SetValue(int value);
    void SetQuietly(int value);

    Ref<Text> Label() const { return label_; }
    void SetLabel(Ref<Text> label);
    Ref<Image> Picture() const { return picture_; }
    void SetPicture(Ref<Image> picture);

    bool IsOpen() const { return list_; }
    void Open();
    void Close();
    static bool CloseOpenList();  // closes the list that is open, if any; returns whether there was one

    void OnClick(const PointerEventData& event) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();
    void AddRow(Object* content, int index, float height);

    std::vector<Option> options_;
    Ref<Text> label_;
    Ref<Image> picture_;
    Ref<Object> list_;  // the list with the curtain behind it; null while it is closed
    int value_ = 0;
    static inline Ref<Dropdown> open_;

    DESCRIBE(Dropdown, base(Control), property(Label, "label"), property(Picture, "picture"),
             stored(options_, "options"), stored(value_, "value"), stored(Changed, "changed"), after_read(Show))
};

}  // namespace engine
