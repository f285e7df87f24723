using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>A bar of equal segments, each of which is done or not, independently of the others.</summary>
public sealed class IndividualSegmentedProgress : Behaviour
{
    private const float Gap = 4;

    private readonly List<Image> _segments = [];

    /// <param name="done">Whether each segment is done. Missing entries count as not done.</param>
    public void Show(int segmentAmount, IReadOnlyList<bool> done)
    {
        // Whole pixels make all gaps look equally wide.
        var width = RectTransform.Rect.Width;
        var gap = this.FitToPixels(Gap);
        for (var i = 0; i < Math.Max(segmentAmount, _segments.Count); i++)
        {
            if (i == _segments.Count) _segments.Add(Shape.New<Image>("Segment", "", this));
            var segment = _segments[i];
            segment.SceneObject.SetActive(i < segmentAmount);
            if (i >= segmentAmount) continue;
            (segment.Sprite, segment.KeepAspect, segment.RaycastTarget) = (Sprite.White, false, false);
            segment.Color = Theme.Color(i < done.Count && done[i] ? "gold" : "panelHigh+10");
            var place = segment.RectTransform;
            (place.AnchorMin, place.AnchorMax) = (Vector2.Zero, new(0, 1));
            (place.OffsetMin, place.OffsetMax) = (new(i == 0 ? 0 : Edge(i) + gap, 0), new(i == segmentAmount - 1 ? width : Edge(i + 1), 0));
        }

        float Edge(int i) => this.FitToPixels(i * (width + gap) / segmentAmount - gap);
    }
}
