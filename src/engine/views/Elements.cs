/*
 * Builds interface objects in two stages. New makes an object with a RectTransform, puts it under
 * its parent and adds the one component asked for. Make calls New and then, by the type of that
 * component, adds the graphics, labels and layout it works with and gives it a style. Inner parts
 * come from New through Sign, Inside and Fill. A caller may style the result again, as Frame.Add
 * does.
 */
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

    /// <summary>
    /// The anchors span the parent, so the size is a difference: an inside of 18 gives -36, and a
    /// parent 96 high leaves 60.
    /// </summary>
    public static void Stretch(RectTransform r, float inside = 0) =>
        (r.AnchorMin, r.AnchorMax, r.AnchoredPosition, r.SizeDelta) = (default, Vector2.One, default, new(-inside * 2));

    public static Component Make(Type type, string name, Transform? parent)
    {
        var made = New(type, name, parent);
        // The first case that fits decides, so Graphic and Selectable take just the types that no
        // case above them has caught. A type that fits none stays as New made it.
        switch (made)
        {
            case TextLabel label:
                label.RaycastTarget = false;
                made.Style("body");
                break;
            case Localize term:
                var shown = made.SceneObject.Add<TextLabel>();
                (term.Label, shown.RaycastTarget) = (shown, false);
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
                made.Style("input");
                field.Placeholder.Style("caption");
                field.SetSilently("");
                field.Label.Text = "";
                break;
            case Selectable button:
                Fill(button);
                break;
            case ScrollRect scroll:
                // Frames.Scrolling starts from New and adds its own hit area, mask and layout
                // element; through Make it would get them twice.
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
        // An image from New lacks the "icon" style and the switched-off RaycastTarget that Make
        // would give it, so the latter is set here.
        var sign = New<Image>("Icon", parent);
        (sign.Sprite, sign.KeepAspect, sign.RaycastTarget) = (Theme.Icon(icon), true, false);
        Stretch(sign.RectTransform, 18);
        return sign;
    }

    private static void Fill(Selectable button)
    {
        button.Target = button.SceneObject.Add<Image>();
        var inner = button.SceneObject.Add<HorizontalLayout>();
        (inner.ChildAlignment, inner.ExpandWidth) = (Align.MiddleCenter, true);
        button.Style("button");
    }

    private static TextLabel Inside(string name, Transform parent, float margin)
    {
        var label = New<TextLabel>(name, parent);
        label.RaycastTarget = false;
        Stretch(label.RectTransform, margin);
        // Stretch took the margin from all four sides; this gives the height back, so a margin of
        // 20 ends as (-40, 0).
        label.RectTransform.SizeDelta = new(-margin * 2, 0);
        return label;
    }

    private static void Fill(Slider slider)
    {
        slider.SceneObject.Add<HitArea>();
        slider.Style("slider");
        // The bar is shorter than the slider by 52, the width of the handle, so that the handle
        // can stand centred on either end without leaving the slider: a width of 300 gives a bar
        // of 248. Change both numbers together.
        var way = New<Image>("Background", slider.Transform).Style("bar");
        (way.RectTransform.AnchorMin, way.RectTransform.AnchorMax, way.RectTransform.SizeDelta) = (new(0, 0.5f), new(1, 0.5f), new(-52, 24));
        var fill = New<Image>("Fill", way.Transform).Style("bar.fill");
        Stretch(fill.RectTransform, 3);
        var handle = New<Image>("Handle", way.Transform).Style("bar.handle");
        handle.RectTransform.SizeDelta = new(52);
        // With these parts switched off, the HitArea on the slider itself takes the pointer,
        // wherever it is pressed.
        foreach (var part in (Graphic[])[way, fill, handle])
            part.RaycastTarget = false;
        (slider.Fill, slider.Handle, slider.Target) = (fill.RectTransform, handle.RectTransform, handle);
    }
}
