/*
 * Announces the end of a match with a large text on a dark band, built once in OnCreated and
 * replayed by a short clip whenever Show is called.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The text that announces the end of a match before the result is shown.</summary>
[UnloadedWhileLoading]
public sealed class SyncPvpMatchOverSequence : Screen
{
    internal ClipPlayer SequenceAnimation = null!;
    private const float Seconds = 2;
    private const int Order = 880;

    public void Show()
    {
        SceneObject.SetActive(true);
        TrackGuiShow();
        // Puts the clip back to its beginning, so a repeated showing does not start from the last
        // pose.
        SequenceAnimation.SampleFirstFrameAndStop();
        SequenceAnimation.Play();
    }

    /// <summary>
    /// The enum is written with its namespace because its bare name would mean this method here.
    /// </summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        var place = At(Shape.New<RectTransform>("Words", "", this), Align.MiddleCenter, 0, 60, 1080, 260);
        Panel("scrim", place, Align.MiddleCenter, 0, 0, 1080, 230);
        var words = LabelExtensions.Term("Text", "display", place, Align.MiddleCenter, 0, 0, 1000, 200);
        words.Show("UI/SyncPvp_MatchOver");
        words.Label.Color = Theme.Color("gold");
        // The clip moves the common parent, so band and text come and go together.
        SequenceAnimation = HudClips.ComeAndGo(place.SceneObject, Seconds);
    }
}
