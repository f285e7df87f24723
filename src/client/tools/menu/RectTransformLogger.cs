/*
 * Writes the pivot, rect, anchors, offsets and size of its RectTransform to the log, one entry for
 * each value, between two equal separator lines.
 */
using Engine;

namespace KalnClient;

/// <summary>Logs the position of its object, to find mistakes in a layout.</summary>
public sealed class RectTransformLogger : Behaviour
{
    private const string Line = "---------- RectTransformLogger ----------";

    public void Log()
    {
        var it = RectTransform;
        // The namespace is written out, as Log alone would mean this method here.
        foreach (var line in (string[])
                 [
                     Line, $"rectTransform.pivot {it.Pivot}", $"rectTransform.rect {it.Rect}", $"rectTransform.anchoredPosition {it.AnchoredPosition}", $"rectTransform.anchorMin {it.AnchorMin}",
                     $"rectTransform.anchorMax {it.AnchorMax}", $"rectTransform.offsetMin {it.OffsetMin}", $"rectTransform.offsetMax {it.OffsetMax}", $"rectTransform.sizeDelta {it.SizeDelta}", Line,
                 ]) Engine.Log.Write(LogKind.Log, line);
    }
}
