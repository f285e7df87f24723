using System.Text;

namespace Engine.Views;

/// <summary>Makes elements of the interface in the look of the theme, each with the components that it needs to work.</summary>
internal static class Elements
{
    public static T New<T>(string name, Transform? parent) where T : Component => (T)New(typeof(T), name, parent);

    public static Component New(Type type, string name, Transform? parent)
    {
        var o = new SceneObject(name, typeof(RectTransform));
        if (parent is not null)
            o.Transform.SetParent(parent, false);
        return o.Add(type);
    }

    public static void Stretch(RectTransform r, float inside = 0) =>
        (r.AnchorMin, r.AnchorMax, r.AnchoredPosition, r.SizeDelta) = (default, Vector2.One, default, new(-inside * 2));

    public static Component Make(Type type, string name, Transform? parent)
    {
        var made = New(type, name, parent);
        switch (made)
        {
            case TextLabel label:
                label.Text = InWords(name);
                label.RaycastTarget = false;
                made.Style("body");
                break;
            case Localize term:
                var shown = made.SceneObject.Add<TextLabel>();
                (term.Label, shown.Text, shown.RaycastTarget) = (shown, InWords(name), false);
                made.Style("body");
                break;
            case QuadRenderer:
                made.SceneObject.Add<QuadGraphic>();
                break;
            case Graphic graphic:
                graphic.RaycastTarget = graphic is HitArea;
                if (graphic is Image or RawImage)
                    made.Style("icon");
                break;
            case Toggle toggle:
                toggle.Target = made.SceneObject.Add<Image>();
                toggle.Mark = Sign("check", made.Transform);
                toggle.Mark.Color = Theme.Color("green");
                made.Style("toggle");
                break;
            case Slider slider:
                Fill(slider);
                break;
            case Dropdown choice:
                choice.Target = made.SceneObject.Add<Image>();
                choice.Label = Inside("Label", made.Transform, 24);
                choice.Label.Text = "";
                made.Style("input");
                var arrow = Sign("down", made.Transform).Place(Align.MiddleRight, -16, 0);
                arrow.RectTransform.SizeDelta = new(44);
                break;
            case InputField field:
                field.Target = made.SceneObject.Add<Image>();
                made.SceneObject.Add<RectMask>();
                (field.Label, field.Placeholder) = (Inside("Text", made.Transform, 20), Inside("Placeholder", made.Transform, 20));
                field.Placeholder.Text = InWords(name);
                made.Style("input");
                field.Placeholder.Style("caption");
                field.SetSilently("");
                field.Label.Text = "";
                break;
            case Selectable button:
                Fill(button, name);
                break;
            case ScrollRect scroll:
                made.SceneObject.Add<HitArea>();
                made.SceneObject.Add<RectMask>();
                var wish = made.SceneObject.Add<LayoutElement>();
                (wish.PreferredHeight, wish.PreferredWidth, wish.MinHeight, wish.FlexibleWidth, wish.FlexibleHeight) = (400, 400, 96, 1, 1);
                scroll.Horizontal = false;
                break;
        }
        return made;
    }

    /// <summary>Adds an icon that fills its parent.</summary>
    public static Image Sign(string icon, Transform parent)
    {
        var sign = New<Image>("Icon", parent);
        (sign.Sprite, sign.KeepAspect, sign.RaycastTarget) = (Theme.Icon(icon), true, false);
        Stretch(sign.RectTransform, 18);
        return sign;
    }

    public static string ButtonStyle(string name)
    {
        foreach (var (word, style) in ((string, string)[])[("Close", "close"), ("Back", "plain"), ("Cancel", "plain"), ("Tab", "tab"), ("Info", "info"), ("Claim", "primary"), ("Confirm", "primary"),
            ("Play", "primary"), ("Buy", "primary"), ("Ok", "primary"), ("Start", "primary"), ("Delete", "danger"), ("Leave", "danger"), ("Decline", "danger")])
            if (HasWord(name, word))
                return $"button.{style}";
        return "button";
    }

    /// <summary>Whether a name contains a whole word: "Ok" is in "OkButton", but not in "TokenButton".</summary>
    public static bool HasWord(string name, string word)
    {
        for (int at = name.IndexOf(word, StringComparison.OrdinalIgnoreCase); at >= 0; at = name.IndexOf(word, at + 1, StringComparison.OrdinalIgnoreCase))
        {
            int end = at + word.Length;
            bool begins = at == 0 || char.IsUpper(name[at]) || !char.IsLetter(name[at - 1]);
            if (begins && (end == name.Length || !char.IsLower(name[end]) || name[end] == 's' && (end + 1 == name.Length || char.IsUpper(name[end + 1]))))
                return true;
        }
        return false;
    }

    /// <summary>Makes words of an element's name: "OpenHighScoreText" becomes "Open high score".</summary>
    public static string InWords(string name)
    {
        name = name.Trim('_');
        string number = name[name.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9').Length..];
        name = name[..^number.Length];
        foreach (string ending in (string[])["Text", "Label", "Button", "Image", "Widget", "Container", "Localize", "Popup", "Screen", "Field"])
            if (name.Length > ending.Length && name.EndsWith(ending, StringComparison.Ordinal))
            {
                name = name[..^ending.Length];
                break;
            }
        name += number;
        var words = new StringBuilder();
        for (int i = 0; i < name.Length; i++)
        {
            char c = name[i];
            if (c == '_')
                c = ' ';
            bool begins = i > 0 && (char.IsUpper(c) && !char.IsUpper(name[i - 1]) || char.IsDigit(c) && !char.IsDigit(name[i - 1]));
            if (begins && words[^1] != ' ')
                words.Append(' ');
            words.Append(i == 0 ? char.ToUpperInvariant(c) : char.IsUpper(c) && i + 1 < name.Length && char.IsLower(name[i + 1]) ? char.ToLowerInvariant(c) : c);
        }
        return words.ToString();
    }

    private static void Fill(Selectable button, string name)
    {
        button.Target = button.SceneObject.Add<Image>();
        var inner = button.SceneObject.Add<HorizontalLayout>();
        (inner.ChildAlignment, inner.ExpandWidth) = (Align.MiddleCenter, true);
        button.Style(ButtonStyle(name));
    }

    private static TextLabel Inside(string name, Transform parent, float margin)
    {
        var label = New<TextLabel>(name, parent);
        label.RaycastTarget = false;
        Stretch(label.RectTransform, margin);
        label.RectTransform.SizeDelta = new(-margin * 2, 0);
        return label;
    }

    private static void Fill(Slider slider)
    {
        slider.SceneObject.Add<HitArea>();
        slider.Style("slider");
        var way = New<Image>("Background", slider.Transform).Style("bar");
        (way.RectTransform.AnchorMin, way.RectTransform.AnchorMax, way.RectTransform.SizeDelta) = (new(0, 0.5f), new(1, 0.5f), new(-52, 24));
        var fill = New<Image>("Fill", way.Transform).Style("bar.fill");
        Stretch(fill.RectTransform, 3);
        var handle = New<Image>("Handle", way.Transform).Style("bar.handle");
        handle.RectTransform.SizeDelta = new(52);
        foreach (var part in (Graphic[])[way, fill, handle])
            part.RaycastTarget = false;
        (slider.Fill, slider.Handle, slider.Target) = (fill.RectTransform, handle.RectTransform, handle);
    }
}
