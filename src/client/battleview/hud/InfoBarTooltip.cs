/*
 * Sizes a card to the text it is given and closes it when a touch ends. Build has to run first,
 * because it makes the labels that Show fills, and Show sets a flag that OnLateFrame reads and
 * clears.
 */
#nullable disable annotations
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A card above the info bar that explains what was tapped there. It closes when a finger leaves the screen again.</summary>
public sealed class InfoBarTooltip : Behaviour
{
    private const float Width = 1032, Edge = 28, TitleHeight = 60;

    private TextLabel _title, _lines;
    private bool _wasShownThisFrame;

    public string Lines => _lines.Text;

    internal void Show(TooltipText text)
    {
        if (text == null) return;
        (_title.Text, _lines.Text) = (text.Title, string.Join("\n", text.Lines));
        // Without lines the card is 0 + 60 + 56 - 16 = 100 high; lines that need 40 give 48 here
        // and a card of 148.
        var height = text.Lines.Count == 0 ? 0 : _lines.PreferredFor(_lines.Text, Width - 2 * Edge).Y + 8;
        _lines.RectTransform.SizeDelta = new(Width - 2 * Edge, height);
        RectTransform.SizeDelta = new(Width, height + TitleHeight + 2 * Edge - 16);
        _wasShownThisFrame = true;
        SceneObject.SetActive(true);
    }

    public void Hide() => SceneObject.SetActive(false);

    internal void Build()
    {
        var card = Shape.New<Image>("Card", "panel", this).Stretch();
        card.RaycastTarget = true;
        _title = Text("", "heading", card, Align.UpperLeft, Edge, -Edge + 12, Width - 2 * Edge, TitleHeight - 8);
        _title.Color = Theme.Color("gold");
        _lines = Text("", "body", card, Align.UpperLeft, Edge, -Edge - TitleHeight + 14, Width - 2 * Edge, 100, Align.UpperLeft);
        _lines.Wrap = true;
        Hide();
    }

    protected override void OnLateFrame()
    {
        // The touch that opened the card may end in the same frame, so that frame is skipped. The
        // middle button doesn't count as a finger.
        if (!_wasShownThisFrame && Devices.Fingers.Any(finger => finger.Id != Finger.MiddleButton && finger.Phase == TouchPhase.Ended)) Hide();
        _wasShownThisFrame = false;
    }
}
