/*
 * Plays a timed overlay over the hero page and tells the page, through callbacks, when to show
 * each changed value. Create builds it once and leaves it switched off; Show fills in the rank and
 * starts the timeline. From then on the timeline drives Pose for the looks and calls the public
 * methods at their marks. It ends through Finish or through a tap, and both hide the overlay
 * before calling _onFinished. If the object is switched off midway, OnDisabled keeps the time and
 * OnEnabled resumes from it.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The celebration of a hero's new rank. Its icon appears over the page, and the changed values follow one by one. A tap ends it.</summary>
public sealed class HeroDetailsScreenPromotionSequence : Behaviour
{
    /// <summary>
    /// Leaving is when the fade out starts. It lasts for the rest of the timeline: 3.2 - 2.7 = 0.5.
    /// </summary>
    private const float Length = 3.2f, Arrival = 0.45f, Leaving = 2.7f;

    private Action _onShowPromotionStatBonus = null!, _onShowNewRankAndUpgrades = null!, _onUpdatePower = null!, _onFinished = null!;
    /// <summary>
    /// A function rather than a text, as it is asked in Show, when the last rank is reached, and
    /// not in Create.
    /// </summary>
    private Func<string> _maxRankTerm = null!;
    private TimelinePlayer _timeline = null!;
    private RectTransform _stage = null!, _middle = null!, _rank = null!;
    private CanvasGroup _group = null!;
    private Image _sign = null!;
    private TextLabel _name = null!, _more = null!;
    private double _time;

    /// <param name="stage">The place where the hero stands.</param>
    /// <param name="maxRankTerm">Gets the text for the hero's last rank.</param>
    /// <param name="onFinished">Called at the end.</param>
    public static HeroDetailsScreenPromotionSequence Create(
        EngineObject page, RectTransform stage, Func<string> maxRankTerm, Action onShowPromotionStatBonus, Action onShowNewRankAndUpgrades, Action onUpdatePower, Action onFinished)
    {
        var blocker = Shape.New<RectTransform>("Promotion", "", page).Stretch();
        var it = blocker.SceneObject.Add<HeroDetailsScreenPromotionSequence>();
        (it._onShowPromotionStatBonus, it._onShowNewRankAndUpgrades, it._onUpdatePower, it._onFinished) = (onShowPromotionStatBonus, onShowNewRankAndUpgrades, onUpdatePower, onFinished);
        it._group = blocker.SceneObject.Add<CanvasGroup>();
        var middle = At(Shape.New<RectTransform>("Middle", "", blocker), Align.MiddleCenter, 0, 0, 0, 0);
        (it._stage, it._middle, it._maxRankTerm) = (stage, middle, maxRankTerm);
        Light("gold/70", middle, Align.MiddleCenter, 0, 0, 1100, 1100, "rays").Spin();
        it._rank = Panel("plate.gold", middle, Align.MiddleCenter, 0, 0, 300, 270).RectTransform;
        it._sign = Sign("medal", "text", it._rank, Align.MiddleCenter, 0, 4, 170);
        Panel("pill", middle, Align.MiddleCenter, 0, -242, 640, 180);
        it._name = Text("", "display", middle, Align.MiddleCenter, 0, -210, 900, 110, Align.MiddleCenter).Rim(5).In("gold");
        it._more = Text("", "body.center", middle, Align.MiddleCenter, 0, -290, 900, 44, Align.MiddleCenter).Rim();
        blocker.Tap(it.HandleOnSkipTapped);
        // The marks are 0.45 for the stat bonus, 0.95 for rank and upgrades, 1.35 for power and
        // 3.15 for the end, just before the timeline runs out. The methods are given by name, so
        // their signatures must stay without parameters.
        it._timeline = Reveal.Timeline(
            blocker.SceneObject, Length, it.Pose, (Arrival, nameof(ShowPromotionStatBonus)), (Arrival + 0.5f, nameof(ShowNewRankAndUpgrades)), (Arrival + 0.9f, nameof(UpdatePower)),
            (Length - 0.05f, nameof(Finish)));
        blocker.SceneObject.SetActive(false);
        return it;
    }

    public void Show(int newRank, bool hasNextRank)
    {
        (_sign.Sprite, _sign.Color) = KalnVisuals.RankSprite(newRank);
        _name.Say(KalnLocalization.Units.RankNameTerm(newRank));
        if (hasNextRank) _more.Say("UI/HeroDetailsScreen_NewUpgrades", ("AMOUNT", UnitProgression.NUM_PROGRESS_UPGRADE_SLOTS));
        else _more.Say(_maxRankTerm());
        SceneObject.SetActive(true);
        // Activating the object can run OnEnabled, which may resume an older celebration. Stopping
        // after that, and not before, lets the new one start afresh.
        _timeline.Stop();
        _timeline.Play();
        SoundPlayer.Instance?.OnHeroRankUp();
    }

    /// <summary>
    /// Hides the overlay without calling _onFinished, so whoever calls this must do what follows
    /// the celebration.
    /// </summary>
    public void ResetAnimations()
    {
        _timeline.Stop();
        SceneObject.SetActive(false);
    }

    /// <summary>When the page is shown again, the celebration goes on from where it was.</summary>
    protected override void OnEnabled()
    {
        // With no time kept there is nothing to resume. This also leaves _timeline alone while
        // Create has not set it yet.
        if (_time <= 0) return;
        _timeline.Time = _time;
        _timeline.Play();
    }

    protected override void OnDisabled() => _time = _timeline.Time;

    // Called by the timeline.
    public void ShowPromotionStatBonus() => _onShowPromotionStatBonus();
    public void ShowNewRankAndUpgrades() => _onShowNewRankAndUpgrades();
    public void UpdatePower() => _onUpdatePower();

    public void Finish()
    {
        // Hiding comes before the callback, so a callback that shows the overlay again is not
        // undone.
        ResetAnimations();
        _onFinished();
    }

    /// <summary>Places the icon in front of the hero, so that in a wide window the changing values beside it stay visible.</summary>
    private void Place()
    {
        var page = RectTransform.OnScreen();
        // In a wide window the stage's distance from the page's centre is turned from screen units
        // into the overlay's own. With centres at 480 and 960, a page width of 1920 and an overlay
        // width of 2400, x is -480 / 1920 * 2400 = -600.
        _middle.AnchoredPosition = PageLayout.IsWide ? new((_stage.OnScreen().Center.X - page.Center.X) / page.Width * RectTransform.Rect.Width, 40) : new(0, 330);
    }

    private void Pose(float time)
    {
        // Placed anew with each pose, so the icon follows when the window changes its size during
        // the celebration.
        Place();
        _group.Alpha = Reveal.Fade(time, 0) * (1 - Reveal.Fade(time, Leaving, Length - Leaving));
        _rank.LocalScale = Reveal.Pop(time / Arrival, 2.2f);
    }

    private void HandleOnSkipTapped()
    {
        // Stops the timeline first, so its remaining marks no longer fire. All three steps then
        // run, even those already shown: after a tap at 0.6 the stat bonus is called a second
        // time, so the callbacks must bear being repeated.
        ResetAnimations();
        ShowPromotionStatBonus();
        ShowNewRankAndUpgrades();
        UpdatePower();
        _onFinished();
    }
}
