/*
 * Draws a strip along the bottom of the screen with the text being typed, a blinking caret and a
 * hint about the keys. Update reads ScreenKeyboard.Current at each call, has Build make the canvas
 * when the first entry starts, and from then on shows, hides and refreshes that same canvas. The
 * two labels stay null until Build has run, so Update leaves early while there is neither a canvas
 * nor an entry.
 */
using Engine;
using Color = Engine.Color;
using Image = Engine.Image;
using Transform = Engine.Transform;

namespace Draw;

/// <summary>Shows what is typed into a <see cref="ScreenKeyboard"/>, in front of everything else.</summary>
internal sealed class EntryBar
{
    private static readonly Color _panel = Color.Rgb(0x19223C), _line = Color.Rgb(0x58DCFF), _well = Color.Rgb(0x0A0F1E), _text = Color.Rgb(0xF4F6FF), _muted = Color.Rgb(0xA3B0D0);
    private const float Hint = 0.32f;

    private Canvas? _canvas;
    private TextLabel _entry = null!, _hint = null!;

    /// <summary>Called before layout, so that the bar stands right in this frame.</summary>
    public void Update()
    {
        var typing = ScreenKeyboard.Current;
        if (_canvas == null)
        {
            if (typing is null) return;
            Build();
        }
        _canvas!.SceneObject.SetActive(typing is not null);
        if (typing is null) return;
        // Line breaks become stars too, so a secret entry is shown as one line.
        var shown = typing.Secret ? new string('*', typing.Text.Length) : typing.Text;
        // Shows the last line alone: "ab\ncd" gives "cd". Without a break LastIndexOf gives -1,
        // and the slice starts at 0.
        _entry.Text = shown[(shown.LastIndexOf('\n') + 1)..] + (Clock.RealNow % 1 < 0.6f ? "|" : " ");
        var height = ScreenKeyboard.Area.Height / _canvas.ScaleFactor;
        // Child 0 is the bar, since Build hangs nothing else directly on the canvas; a child put
        // before it would be resized instead.
        _canvas.Transform.Child(0).SceneObject.Get<Image>()!.RectTransform.SizeDelta = new(0, height);
        (_entry.FontSize, _hint.FontSize) = (height * 0.34f, height * 0.19f);
    }

    private void Build()
    {
        _canvas = new SceneObject("Entry bar") { KeepAcrossScenes = true }.Add<Canvas>();
        _canvas.SortingOrder = 1_000_000;
        var bar = Part<Image>(_canvas.Transform, _panel, default, new(1, 0));
        bar.RectTransform.Pivot = new(0.5f, 0);
        var edge = Part<Image>(bar.Transform, _line, new(0, 1), new(1, 1));
        edge.RectTransform.SizeDelta = new(0, 2);
        // The well ends at 1 - 0.32 = 0.68 of the width and the hint starts at 0.70, so a change
        // of Hint moves both.
        var inside = Part<Image>(bar.Transform, _well, new(0.02f, 0.18f), new(1 - Hint, 0.82f));
        _entry = Part<TextLabel>(inside.Transform, _text, new(0.03f, 0), new(0.97f, 1));
        // A text that is too long shows its end, where the next letter goes.
        (_entry.Alignment, _entry.RichText, _entry.Wrap) = (Align.MiddleLeft, false, false);
        inside.SceneObject.Add<RectMask>();
        _hint = Part<TextLabel>(bar.Transform, _muted, new(1 - Hint + 0.02f, 0), new(0.98f, 1));
        (_hint.Alignment, _hint.Text) = (Align.MiddleLeft, "Enter: done\nEscape: cancel");
    }

    private static T Part<T>(Transform parent, Color color, Vector2 from, Vector2 to) where T : Graphic
    {
        var part = new SceneObject(typeof(T).Name).Add<T>();
        part.Transform.SetParent(parent, false);
        (part.Color, part.RaycastTarget) = (color, false);
        if (part is Image image) image.Sprite = Engine.Sprite.White;
        var r = part.RectTransform;
        (r.AnchorMin, r.AnchorMax, r.SizeDelta, r.AnchoredPosition) = (from, to, default, default);
        return part;
    }
}
