/*
 * Shows one unit's card with marks, an optional health bar and an optional experience bar, and
 * plays the experience and level-up animations on request. Init comes first, since ShowCard takes
 * the card from the pool stored there. The variants with and without experience both go through
 * ShowCard, which returns the earlier card and hides the health bar; the variants with health then
 * bring that bar back through ShowHealth. While the experience bar is hidden, the animation
 * methods call back at once. ReturnToPool gives the card back, and ResetWidget destroys the
 * level-up copy.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The portrait of a hero or a machine after a battle, with its health and the experience that it has gained.</summary>
public sealed class BattleEndUnitPortrait : PoolableWidget
{
    internal const float XpHeight = 68;
    /// <summary>
    /// Together with HeroWidgetView.Width this sets the card's proportions, both in Build and in
    /// ShowCard.
    /// </summary>
    private const float FaceHeight = 186;

    internal RectTransform HeroWidgetContainer = null!;
    internal RectTransform? LevelUpVFXParent;
    internal AnimatedUnitXpProgressBar XpBar = null!;
    internal RectProgressBar HealthBar = null!;
    internal SceneObject AdditionalDeadUnitVisuals = null!, EventHero = null!, Locked = null!, MachineOfWarContainer = null!, BorrowedUnitContainer = null!;
    internal SceneObject? LevelUpTemplate;
    internal TimelinePlayer? ResetTimeline;

    private IWidgetPool? _widgetPool;
    private ITooltipManager _tooltipManager = null!;
    /// <summary>
    /// The running copy of LevelUpTemplate, kept so that ResetWidget can destroy it.
    /// </summary>
    private SceneObject? _levelUpInstance;
    private UnitXp _currentXp;
    /// <summary>
    /// Looked up from the old and the new level in Show; it stays at its default when there is no
    /// Player or the unit isn't unlocked.
    /// </summary>
    private LevelGains _gains;

    /// <summary>Whether the hero needs another star to rise further in level.</summary>
    private bool _isLimitedByStars;

    internal HeroWidget HeroWidgetTemplate => WidgetPool.GetTemplate<HeroWidget>(HeroWidgetView.Width, HeroWidgetView.Height);
    /// <summary>
    /// False for borrowed units and after ShowWithoutXp.
    /// </summary>
    internal bool ShowsXp => XpBar.SceneObject.ActiveSelf;

    public void Init(IWidgetPool widgetPool, ITooltipManager? tooltipManager) => (_widgetPool, _tooltipManager) = (widgetPool, tooltipManager!);

    public void Show(
        IUnitModel? unit, UnitXp oldXp, UnitXp newXp, int xpGained, bool isDead, bool hasXpBonus, bool isExhausted = false, bool isDisabled = false,
        bool isMachineOfWar = false, bool isBorrowed = false, List<MachineOfWarEventEnhancementType>? enhancements = null)
    {
        // Kept for the tooltip, which works out the missing experience only when the bar is
        // tapped.
        _currentXp = newXp;
        (_gains, _isLimitedByStars) = Player is { } player && player.UnitProgression.HasUnitUnlocked(unit!.Id) && player.UnitProgression.GetUnit(unit.Id) is var own
            ? (LevelGains.Find(own, player, oldXp.CurrentLevel, newXp.CurrentLevel), KalnHeroDetailsScreen.HasMoreLevelsOncePromoted(own, player.UnitProgression)) : default;
        XpBar.LevelUpHeadline.Say(_gains.Headline.Term, _gains.Headline.Values);
        // The card shows a level only without the experience bar, which has the level beside it.
        var card = ShowCard(unit, isDead, isDisabled, isMachineOfWar, enhancements, showsLevel: isBorrowed);
        card.SetBorrowedEffectVisibility(isBorrowed);
        BorrowedUnitContainer.SetActive(isBorrowed);
        EventHero.SetActive(false);
        // A dead unit gets no lock here, even when it is exhausted, so the lock and the wound
        // don't overlap.
        Locked.SetActive(isExhausted && !isDead);
        XpBar.SceneObject.SetActive(!isBorrowed);
        if (!isBorrowed) XpBar.ShowCurrentXpAndPrepareForAnimation(oldXp, newXp, xpGained, hasXpBonus);
        Reset();
    }

    public void ShowWithoutXp(IUnitModel? unit, bool isDead, bool isSpecialEvent = false, bool isExhausted = false, bool isDisabled = false, bool isMachineOfWar = false)
    {
        // The card shows its level here, because the experience bar that would otherwise show it
        // is hidden.
        ShowCard(unit, isDead, isDisabled, isMachineOfWar, null).SetSpecialEventMarkerVisibility(isSpecialEvent);
        EventHero.SetActive(isSpecialEvent);
        Locked.SetActive(isExhausted);
        BorrowedUnitContainer.SetActive(false);
        XpBar.SceneObject.SetActive(false);
        Reset();
    }

    public void ShowWithHealth(
        IUnitModel? unit, UnitXp oldXp, UnitXp newXp, int xpGained, bool hasXpBonus, int maxHealth, int remainingHealth, bool isExhausted = false, bool isDisabled = false,
        bool isMachineOfWar = false, List<MachineOfWarEventEnhancementType>? enhancements = null)
    {
        Show(unit, oldXp, newXp, xpGained, IsDead(maxHealth, remainingHealth), hasXpBonus, isExhausted, isDisabled, isMachineOfWar, false, enhancements);
        // This must follow Show, because ShowCard hides the health bar.
        ShowHealth(maxHealth, remainingHealth);
    }

    public void ShowWithHealthAndWithoutXp(
        IUnitModel? unit, bool isSpecialEvent, int maxHealth, int remainingHealth, bool isExhausted = false, bool isDisabled = false, bool isMachineOfWar = false)
    {
        ShowWithoutXp(unit, IsDead(maxHealth, remainingHealth), isSpecialEvent, isExhausted, isDisabled, isMachineOfWar);
        ShowHealth(maxHealth, remainingHealth);
    }

    public void ShowHealth(int maxHealth, int remainingHealth)
    {
        // A maximum of 0 means that no health is known: the bar stays hidden and is not set up
        // with an empty range.
        HealthBar.SceneObject.SetActive(maxHealth != 0);
        if (maxHealth == 0) return;
        HealthBar.Init(maxHealth, updateText: false, hideText: true);
        HealthBar.ImmediatelySetValue(remainingHealth);
    }

    /// <summary>
    /// Switches only the wound mark. The look of the card itself is chosen in ShowCard.
    /// </summary>
    public void SetDead(bool isDead) => AdditionalDeadUnitVisuals.SetActive(isDead);

    /// <summary>Animates the bar, or calls back at once when no bar is shown.</summary>
    public void AnimateXpProgressIfNecessary(Action onFinished)
    {
        if (XpBar.SceneObject.ActiveSelf) XpBar.AnimateXpProgressIfNecessary(onFinished);
        else onFinished?.Invoke();
    }

    /// <inheritdoc cref="AnimateXpProgressIfNecessary"/>
    public void AnimateLevelUpIfNecessary(Action onFinished)
    {
        // The callback runs on this path too, so a caller that waits for it can go on when there
        // is nothing to animate.
        if (!ShouldAnimateLevelUp() || !XpBar.SceneObject.ActiveSelf || LevelUpTemplate == null || LevelUpVFXParent == null)
        {
            onFinished?.Invoke();
            return;
        }
        // The template stays inactive and unchanged for later level-ups; only the copy is switched
        // on.
        _levelUpInstance = EngineObject.Clone(LevelUpTemplate, LevelUpVFXParent);
        _levelUpInstance.SetActive(true);
        XpBar.AnimateLevelUpIfNecessary(onFinished);
    }

    /// <summary>
    /// Asks only the bar's data, so it can be true while the bar is hidden.
    /// AnimateLevelUpIfNecessary checks the visibility as well.
    /// </summary>
    public bool ShouldAnimateLevelUp() => XpBar.ShouldAnimateLevelUp();

    /// <summary>
    /// Picks one of three tooltips. Without a next level, a unit held back by its stars gets the
    /// level limit explained, and another unit gets the plain text. The plain text also serves a
    /// full bar, so the last case has a positive number to show: 320 of 500 gives 180 missing.
    /// </summary>
    public void HandleOnXpTapped(SceneObject source)
    {
        // At the highest level the tooltip names no missing experience.
        if (!_currentXp.HasNextLevel && _isLimitedByStars) _tooltipManager.ShowTitleDescription_InfoInTop(source, ArrowPosition.Down, (title, description, info) =>
        {
            KalnLocalization.Tooltips.HeroDetails_XpBar(title, description);
            info.Show("UI/BattleEndScreen_LevelLimit_Tooltip");
        });
        else if (!_currentXp.HasNextLevel || _currentXp.MaxXpForLevel <= _currentXp.CurrentXp) _tooltipManager.ShowTitleDescription(source, ArrowPosition.Down, KalnLocalization.Tooltips.HeroDetails_XpBar);
        else _tooltipManager.ShowTitleDescription_InfoInTop(source, ArrowPosition.Down, (title, description, info) =>
            KalnLocalization.Tooltips.BattleEndScreen_UnitXp(title, info, description, _currentXp.MaxXpForLevel - _currentXp.CurrentXp));
    }

    public void HandleOnUnitTapped(HeroWidget card, IUnitModel unit) => _tooltipManager.ShowBattlePreviewPopup_EnemyInfo(card.TooltipAnchor, unit, null);
    public void Hide() => ReturnToPool();

    /// <summary>Replaces the light around the card by the shared picture of a level-up, which the screen draws for all portraits.</summary>
    public void SetLevelUpPicture(Texture picture)
    {
        // Only the template goes; a copy that is already playing is a separate object and stays
        // until ResetWidget.
        EngineObject.Destroy(LevelUpTemplate);
        var image = Shape.New<RawImage>("LevelUp", "", LevelUpVFXParent!).Stretch(-30, -30, -30, -30);
        (image.Texture, image.RaycastTarget) = (picture, false);
        LevelUpTemplate = image.SceneObject;
        LevelUpTemplate.SetActive(false);
    }

    public override void ReturnToPool()
    {
        // The card is tracked under this portrait, so it goes back before the portrait itself
        // does.
        _widgetPool?.ReturnAllTrackedInstances(this);
        base.ReturnToPool();
    }

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        // Without this a reused portrait would still carry the level-up of its previous unit.
        EngineObject.Destroy(_levelUpInstance);
        _levelUpInstance = null;
    }

    protected override void Build()
    {
        var width = RectTransform.SizeDelta.X;
        Vector2 size = new(HeroWidgetView.Width, FaceHeight);
        // The height keeps the proportions of the card: at half of HeroWidgetView.Width it is half
        // of FaceHeight, 93.
        HeroWidgetContainer = Slot("Card", this, Align.UpperCenter, 0, 0, width, width * size.Y / size.X);
        // Offsets count downwards as negative numbers, so this lies 6 units under the card: a
        // height of 93 gives -99. The health bar starts 12 units higher and so overlaps the card's
        // lower edge.
        var below = -width * size.Y / size.X - 6;
        HealthBar = RectProgressBar.Create(this, Align.UpperCenter, 0, below + 12, width - 12, 18, "bar.fill.green");
        XpBar = AnimatedUnitXpProgressBar.Create(this, Align.UpperCenter, 0, below, width, XpHeight, -below);
        // The bar alone would be too small to tap.
        var tap = XpBar.SceneObject.Add<Image>();
        (tap.Color, tap.RaycastTarget) = (Color.Clear, true);
        XpBar.Tell(() => HandleOnXpTapped(XpBar.SceneObject));

        EventHero = Mark("crown", "gold", Align.UpperLeft, 0, 0, 46);
        Locked = Mark("lock", "text", Align.UpperCenter, 0, -44, 76);
        var rests = Text("UI/GuildWars_BES_Rests", "body.center", Locked.Transform, Align.UpperCenter, 0, -78, width - 16, 40, Align.MiddleCenter).Rim();
        rests.RaycastTarget = false;
        var padlock = Locked.Add<Image>();
        (padlock.Color, padlock.RaycastTarget) = (Color.Clear, true);
        // The manager is read at the moment of the tap, so Build doesn't need Init to have run.
        padlock.Tell(() => _tooltipManager.ShowDescription(Locked, ArrowPosition.Down, text => text.Show("UI/GuildWars_BES_Rests_Tooltip")));
        MachineOfWarContainer = Mark("truck", "cyan", Align.UpperLeft, 4, -4, 46);
        AdditionalDeadUnitVisuals = Mark("wound", "enemy+30", Align.UpperCenter, 0, -30, 104);
        BorrowedUnitContainer = LabelExtensions.Term("Borrowed", "caption.center", this, Align.UpperCenter, 0, below, width, 34).SceneObject;
        BorrowedUnitContainer.Get<Localize>()!.Show("UI/BattleEndScreen_Borrowed");
        HealthBar.SceneObject.SetActive(false);
        LevelUpVFXParent = At(Shape.New<RectTransform>("LevelUp", "", this), Align.UpperCenter, 0, 0, width, width);
        LevelUpTemplate = EffectArt.OnCanvas("column", Element.Holy, width, 0.9f);
        LevelUpTemplate.SetActive(false);
        LevelUpTemplate.Transform.SetParent(LevelUpVFXParent, false);
        // ShowCard lays the card out at its full HeroWidgetView.Width, and this scale shrinks it
        // to the portrait. The factor grows from 0.9 to 1 of the final scale as the fade goes from
        // 0 to 1; a portrait of half the card's width goes from 0.45 to 0.5.
        ResetTimeline = Reveal.Timeline(SceneObject, 0.2f, time => HeroWidgetContainer.LocalScale = new(width / size.X * (0.9f + 0.1f * Reveal.Fade(time, 0))));

        // Draws the sign twice, first in ink and 8 units larger, which leaves a dark rim around
        // the coloured one. Neither takes taps, so they don't block the card.
        SceneObject Mark(string sign, string color, Align corner, float x, float y, float size)
        {
            var mark = At(Shape.New<RectTransform>(sign, "", this), corner, x, y, size, size);
            Sign(sign, "ink", mark, Align.MiddleCenter, 0, 0, size + 8).RaycastTarget = false;
            Sign(sign, color, mark, Align.MiddleCenter, 0, 0, size).RaycastTarget = false;
            return mark.SceneObject;
        }
    }

    protected override void OnEnabled() => Reset();

    /// <summary>
    /// A maximum of 0 never counts as dead: 0 of 100 is dead, 1 of 100 and 0 of 0 are not.
    /// </summary>
    private static bool IsDead(int maxHealth, int remainingHealth) => remainingHealth < 1 && maxHealth > 0;

    private HeroWidget ShowCard(IUnitModel? unit, bool isDead, bool isDisabled, bool isMachineOfWar, List<MachineOfWarEventEnhancementType>? enhancements, bool showsLevel = true)
    {
        // Returning the old card first keeps repeated calls from stacking cards in the container.
        _widgetPool!.ReturnAllTrackedInstances(this);
        HealthBar.SceneObject.SetActive(false);
        MachineOfWarContainer.SetActive(isMachineOfWar);
        var card = _widgetPool.GetTrackedInstance(this, GuiId, HeroWidgetTemplate, HeroWidgetContainer);
        At(card, Align.MiddleCenter, 0, 0, HeroWidgetView.Width, FaceHeight);
        // Hiding the rank is the reverse of showsLevel, so an ordinary unit with an experience bar
        // passes true.
        card.Load(unit, HandleOnUnitTapped, ButtonSoundGlobalConfigType.Tooltip, new(HideRank: !showsLevel, false, false), enhancements);
        card.TellAtRest();
        card.ShowOnlyFace();
        // Disabled wins over dead for the card's style, but a unit that is both still gets the
        // wound mark from SetDead below.
        if (isDisabled) card.SetAvailability(false);
        else if (isDead) card.SetAliveVisibility(false);
        else card.SetDefaultStyle();
        SetDead(isDead);
        return card;
    }

    private void Reset()
    {
        // The timeline is null until Build has made it, and OnEnabled can only be harmless before
        // then because of this check.
        if (ResetTimeline == null) return;
        // Stopping first makes a timeline that is still running start over when the portrait is
        // shown again.
        ResetTimeline.Stop();
        ResetTimeline.Play();
        ResetTimeline.Evaluate();
    }
}
