using Engine;

namespace KalnClient;

/// <summary>
/// The background of the panel at the lower edge. While the computer leads the heroes and the panel describes nothing, it lies only behind the small buttons, so that the surroundings are seen. The buttons never move, because a slip could cost the player a turn.
/// </summary>
[FrameOrder(52)]
public sealed class PanelPlate : Behaviour
{
    /// <summary>The time without content after which the plate shrinks. Otherwise it would be restless while the pointer wanders over the board.</summary>
    private const float SecondsToRest = 0.4f;

    private const float SecondsToOpen = 0.12f, SecondsToShrink = 0.35f;

    private float _empty, _openness = 1;

    /// <summary>The size around the small buttons, from the panel's upper right corner.</summary>
    internal Vector2 Small { private get; set; }

    /// <summary>The content beside the buttons, which fades with the plate behind it.</summary>
    internal CanvasGroup Content { private get; set; } = null!;

    internal Func<bool> IsEmpty { private get; set; } = null!;

    protected override void OnLateFrame()
    {
        _empty = IsEmpty() ? _empty + Clock.ReadingDelta : 0;
        var isSmall = _empty >= SecondsToRest;
        if (_openness == (isSmall ? 0 : 1)) return;
        Open(Math.Clamp(_openness + (isSmall ? -Clock.RealDelta / SecondsToShrink : Clock.RealDelta / SecondsToOpen), 0, 1));
    }

    private void Open(float openness)
    {
        _openness = openness;
        var away = (Transform.Parent!.RectTransform.Rect.Size - Small) * (1 - openness * openness * (3 - 2 * openness));
        (RectTransform.OffsetMin, Content.Alpha) = (away, openness);
    }
}
