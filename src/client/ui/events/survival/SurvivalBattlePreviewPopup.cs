/*
 * Lists the waves of a survival battle with their enemies, points, rewards and milestones, in one
 * popup that serves before and during the battle. One Show takes a coming battle and offers the
 * start; the other takes a running one and shows the score bar instead. Both return the pooled
 * widgets, fill the head, let ShowWaves fill the list and then call Open, which fits and scrolls
 * it. The widgets keep the data of their last Show, because their tooltips are wired in Build and
 * read that data only when they are opened.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created when it is first asked for and then kept, so the same popup is filled again for each
    /// battle.
    /// </summary>
    public IMenu<SurvivalBattlePreviewPopup> survivalPreview => field ??= Create<SurvivalBattlePreviewPopup>();
}

/// <summary>The waves of a survival battle with all that they are worth, before the battle and while it goes on.</summary>
public sealed class SurvivalBattlePreviewPopup : ATokenBattlePreviewPopup
{
    /// <param name="EligibleUnitAmount">How many of the player's heroes may take part.</param>
    /// <param name="OnStartBattle">Tells whether there was a token for it.</param>
    /// <param name="OnHeroesTapped">Gets where to explain who may take part.</param>
    public sealed record ViewData(
        LiveEventId LiveEventId, bool IsOnlineOnly, SurvivalEventModuleData.SurvivalConfigDto Config, List<SurvivalWaveState> WaveStates, int? CurrentHighscore, int EligibleUnitAmount,
        Func<bool> OnStartBattle, Action<SceneObject> OnHeroesTapped);

    /// <param name="PctOfMaxScoreToShowIfNoHighScore">How far the score's bar reaches at first.</param>
    public sealed record InBattleViewData(
        LiveEventId? LiveEventId, List<SurvivalWaveState> WaveStates, int Score, int? Highscore, int MaxScore, int PctOfMaxScoreToShowIfNoHighScore, int FightingUnitAmount,
        Action<SceneObject> OnHeroesTapped);

    /// <summary>
    /// The greatest heights of the list, for narrow and for wide pages. Fit chooses between them.
    /// </summary>
    private const float MostHeight = 1040, MostHeightWide = 560;

    private TextLabel _rules = null!;
    private Fact _highscore = null!;
    private SurvivalIngameProgressBar _scoreBar = null!;
    private SceneObject _scoreRow = null!;
    private VerticalLayout _list = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<SurvivalBattlePreviewWaveWidget> _waves = null!;
    private WidgetList<SurvivalBattlePreviewMilestoneWidget> _milestones = null!;
    /// <summary>
    /// Set only before a battle. During one it is null, and then HandleOnStartBattleTapped does
    /// nothing.
    /// </summary>
    private ViewData? _viewData;
    private Action<SceneObject>? _onHeroesTapped;
    /// <summary>
    /// Null in a battle without an event. Then there are no tokens to show, and IsEventOver stays
    /// false.
    /// </summary>
    private LiveEventId? _liveEvent;

    protected override ATokenWidgetVisuals CreateTokenVisuals() => new SeasonalEventTokenWidgetVisuals();
    protected override IAbstractStaminaProgression? Tokens => _liveEvent is { } liveEvent ? Player.LiveEventsSurvivalModuleProgression.GetStaminaProgression(liveEvent) : null;
    protected override LiveEventId? LiveEvent => _liveEvent;
    protected override bool IsEventOver => _liveEvent is { } liveEvent && !Player.LiveEventsProgression.IsLiveEventActiveNow(liveEvent);

    public void Show(ViewData viewData)
    {
        (_viewData, _liveEvent, _onHeroesTapped) = (viewData, viewData.LiveEventId, viewData.OnHeroesTapped);
        // Must come before anything is added: ShowWaves only adds widgets, so the waves of the
        // last battle would otherwise stay in the list.
        ReturnAllTrackedInstancesToPool();
        _rules.SceneObject.SetActive(true);
        _rules.Say(KalnLocalization.LinearHeroEvent.BattleUnitDeploymentHud_Survival, viewData.Config.featuredHeroId, viewData.Config.startRarity);
        Heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", viewData.EligibleUnitAmount));
        ShowHighscore(viewData.CurrentHighscore);
        // The popup is used again, so each Show has to switch off what only the other one needs.
        // Here that is the score bar, there the rules and the start.
        _scoreRow.SetActive(false);
        ShowWaves(viewData.WaveStates, isInBattle: false);
        ShowStart(isThere: true, viewData.IsOnlineOnly);
        Open();
    }

    public void Show(InBattleViewData viewData)
    {
        (_viewData, _liveEvent, _onHeroesTapped) = (null, viewData.LiveEventId, viewData.OnHeroesTapped);
        ReturnAllTrackedInstancesToPool();
        _rules.SceneObject.SetActive(false);
        Heroes.Say(false, "UI/Survival_HeroesFighting", ("AMOUNT", viewData.FightingUnitAmount));
        ShowHighscore(viewData.Highscore);
        _scoreRow.SetActive(true);
        // Without a best score the bar gets 0 and the percentage that tells how far it reaches at
        // first.
        _scoreBar.Init(viewData.Highscore ?? 0, viewData.MaxScore, viewData.PctOfMaxScoreToShowIfNoHighScore);
        ShowWaves(viewData.WaveStates, isInBattle: true);
        ShowStart(isThere: false);
        Open();
        // The bar has its limits from Init above and is shown only after the popup has been
        // opened. The score is then set at once, without an animation.
        _scoreBar.Show();
        _scoreBar.UpdateCurrentScore(viewData.Score, animate: false);
    }

    public override void HandleOnStartBattleTapped(bool success)
    {
        // OnStartBattle runs only after a successful tap. A false from it means that no token was
        // there, and the popup, which is still open then, tells so. Without view data the
        // comparison gives null == false, which does not hold.
        if (success && _viewData?.OnStartBattle() == false) TellOfTokens();
    }

    public override void HandleOnRemainingUnitsAmountTapped(SceneObject anchor) => _onHeroesTapped?.Invoke(anchor);

    protected override void Build()
    {
        GuiId = GuiId.SurvivalBattlePreviewPopup;
        // Has to come first, because the lines below use Head and Heroes.
        BuildHead();
        Head.Say("UI/Survival_MainScreen_Title");
        // Goes into the parent of Heroes, so that both facts stand together.
        _highscore = Fact.Create("trophy", "gold", Heroes.Transform.Parent!).Explain("UI/Survival_MainScreen_Label_Highscore", "UI/Survival_BestScore_Explanation");
        _rules = Text("", "body.center", Body).In("muted+20");
        var place = Shape.New<RectTransform>("Score", "", Body).Size(Inner, 66);
        (_scoreBar, _scoreRow) = (place.SceneObject.Add<SurvivalIngameProgressBar>(), place.SceneObject);
        _scoreBar.Build();
        // They follow each other, and are of different heights.
        _list = Stack(Scroll(Body), 12);
        // The list lies inside the scroll area, which is looked up from it here because Fit and
        // Open need the area itself.
        _scroll = _list.GetInParents<ScrollRect>()!;
        (_waves, _milestones) = (new(this, _list), new(this, _list));
        BuildStart();
    }

    /// <summary>
    /// Both Shows call this after they have filled the list, so that Fit has the new content to go
    /// by. Scrolling comes last, as the popup may still stand where the player left it.
    /// </summary>
    private void Open()
    {
        LiveEvents.Show(GameMode.Survival, true, RelevantLiveEventsWidget.Context.BattleScreen);
        AnimateShow();
        Fit();
        _scroll.ScrollToTop();
    }

    protected override void Fit() => _scroll.FitHeight(PageLayout.IsWide ? MostHeightWide : MostHeight);

    private void ShowHighscore(int? highscore) => _highscore.Say(false, text => KalnLocalization.Survival.CurrentHighscore(text, highscore));

    private void ShowWaves(List<SurvivalWaveState> waves, bool isInBattle)
    {
        // Counts the defeated waves up to and including the current one. If the first and third of
        // three waves are defeated, a milestone at the third gets 2.
        var finished = 0;
        foreach (var wave in waves)
        {
            // Waves and milestones share one layout, so the order of these calls puts each
            // milestone right after its wave.
            _waves.Add().Show(wave);
            if (wave.WaveState.IsDefeated()) finished++;
            // The count above has to be raised before this, or a milestone would miss its own
            // wave. A wave with both a rarity and a medal gets two milestones, the rarity first.
            if (wave.WaveState.RarityUpgradeOnCompletion != null) _milestones.Add().Show(new(wave, finished, ShowMedal: false, ShowRarityUpgrade: true, isInBattle));
            if (wave.Medal != null) _milestones.Add().Show(new(wave, finished, ShowMedal: true, ShowRarityUpgrade: false, isInBattle));
        }
    }
}

/// <summary>One wave: who is in it, what they are worth, and what clearing it brings into the battle.</summary>
public sealed class SurvivalBattlePreviewWaveWidget : PoolableWidget
{
    private const float FaceSize = 92, RewardSize = 64;

    private Image _badge = null!;
    private TextLabel _number = null!, _title = null!, _score = null!;
    private SceneObject _tick = null!;
    private WidgetList<WavesUnitContainer> _enemies = null!;
    private WidgetList<SurvivalBattleRewardWidget> _rewards = null!;
    /// <summary>
    /// The tooltips from Build read this when they are opened, so that a widget out of the pool
    /// explains its present wave.
    /// </summary>
    private SurvivalWaveState _wave;

    public void Show(SurvivalWaveState wave)
    {
        _wave = wave;
        // The name is made from the rarity, so Common needs a sprite "plate.common". The invariant
        // form keeps it the same in every language of the system.
        _badge.Sprite = Theme.Sprite($"plate.{wave.Rarity.ToString().ToLowerInvariant()}");
        _number.Text = $"{wave.WaveState.Index + 1}";
        _title.Say(KalnLocalization.Survival.WaveTitle, wave.WaveState.Index);
        _tick.SetActive(wave.WaveState.IsDefeated());
        // Show only adds enemies and rewards; it does not clear these lists itself.
        foreach (var enemy in wave.WaveState.Enemies) _enemies.Add().Show(enemy);
        _score.Say(KalnLocalization.Survival.WaveInfoScore, wave.GetMaxAchievablePointsForClearingTheWave());
        // Each reward holds either a rarity or a unit, never both. The wave's own rarity goes
        // along, since the tooltip works out the level of the unit's ability from it.
        if (wave.WaveState.RarityUpgradeOnCompletion is { } rarity) _rewards.Add().Show(new(null, rarity, wave.Rarity));
        foreach (var unit in wave.WaveState.ArmyAfterCompletion ?? []) _rewards.Add().Show(new(unit, null, wave.Rarity));
    }

    protected override void Build()
    {
        this.AsRow(18, "line");
        _badge = Shape.New<Image>("Wave", "plate.common", this).Size(84, 84);
        _number = Text("", "heading.center", _badge, Align.MiddleCenter, 0, 2, 76, 60, Align.MiddleCenter);
        _tick = Parts.Tick(_badge, Align.LowerRight, 10, -10, 40).SceneObject;
        _badge.Explain("UI/Survival_Wave_Title", "UI/Survival_Wave_Explanation");
        this.Tell(() =>
        {
            // Opens only if there is something to list: a rarity, or at least one unit. The
            // pattern fails for a missing list as well as for an empty one.
            if (_wave.WaveState is { RarityUpgradeOnCompletion: not null } or { ArmyAfterCompletion.Count: > 0 })
                TooltipManager?.ShowDynamicTooltip(
                    SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.SurvivalWaveRewards(_wave.WaveState.RarityUpgradeOnCompletion, _wave.WaveState.ArmyAfterCompletion), replaceExistingTooltip: true);
        });
        var column = Stack(this, 6).Grow();
        _title = Text("", "caption", column).In("muted+30");
        _enemies = new(this, Grid(column, FaceSize, 12), FaceSize, FaceSize + 22);
        _rewards = new(this, Row(this, 8), RewardSize, RewardSize);
        var score = Row(this, 8, "pill");
        score.Padding = new(12, 16, 6, 6);
        Sign("star", "gold", score, 34);
        _score = Text("", "number", score).In("gold");
        // The points have a tooltip of their own, apart from that of the row, with the breakdown
        // for the same wave.
        score.Tell(() => TooltipManager?.ShowDynamicTooltip(score.SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.SurvivalScoreBreakdown(_wave), replaceExistingTooltip: true));
    }
}

/// <summary>Something that clearing a wave brings into the battle.</summary>
public sealed class SurvivalBattleRewardWidget : PoolableWidget
{
    /// <param name="PowerUpId">A unit that then stands on the board.</param>
    /// <param name="waveRarity">That of the player's units in this wave.</param>
    public sealed record ViewData(string? PowerUpId, Rarity? RarityUp, Rarity? waveRarity);

    private Image _icon = null!;
    /// <summary>
    /// Read by the tooltip when it is opened, so Show must have run before.
    /// </summary>
    private ViewData _viewData = null!;

    public void Show(ViewData viewData)
    {
        _viewData = viewData;
        // The color is set in both cases, because an icon out of the pool may still have the tint
        // of an earlier rarity. A unit is drawn in white, which leaves its sprite as it is.
        if (viewData.PowerUpId != null) (_icon.Sprite, _icon.Color) = (KalnVisuals.TinyRoundUnitSprite(viewData.PowerUpId), Color.White);
        else if (viewData.RarityUp is { } rarity) (_icon.Sprite, _icon.Color) = (KalnVisuals.RarityUpSprite(rarity), Theme.Color(rarity.ToString().ToLowerInvariant()));
    }

    protected override void Build()
    {
        _icon = Shape.New<Image>("Icon", "", this).Stretch();
        this.Tell(() => TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
            KalnLocalization.Tooltips.SurvivalIngameRewardTitle(title, description, _viewData, Menus.Player.UnitProgression)));
    }
}

/// <summary>A medal or a rarity that is reached with a wave, and what it gives.</summary>
public sealed class SurvivalBattlePreviewMilestoneWidget : PoolableWidget
{
    /// <param name="FinishedWavesUntilCurrentWave">Of those up to this one.</param>
    public sealed record ViewData(SurvivalWaveState SurvivalWaveState, int FinishedWavesUntilCurrentWave, bool ShowMedal, bool ShowRarityUpgrade, bool IsInBattle);

    private const float RewardSize = 92;

    private Image _icon = null!;
    private TextLabel _condition = null!, _count = null!;
    private SceneObject _tick = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private ViewData _viewData = null!;

    /// <summary>
    /// ShowMedal decides between medal and rarity for the rewards, icon, texts and tick alike. A
    /// rarity is drawn with its own wave sprite in white if there is one, and otherwise with the
    /// general sprite in the color of the rarity.
    /// </summary>
    public void Show(ViewData viewData)
    {
        _viewData = viewData;
        var (state, finished) = (viewData.SurvivalWaveState, viewData.FinishedWavesUntilCurrentWave);
        var wave = state.WaveState;
        var rewards = viewData.ShowMedal ? state.MedalRewards : state.RarityUpgradeRewards;
        (_icon.Sprite, _icon.Color) = viewData.ShowMedal ? RewardWidget.SignOf(state.Medal ?? default)
            : KalnVisuals.WaveRaritySprite(wave.RarityUpgradeOnCompletion ?? default) is { } own ? (own, Color.White) : (KalnVisuals.RarityUpSprite(wave.RarityUpgradeOnCompletion ?? default), Theme.Color($"{wave.RarityUpgradeOnCompletion}".ToLowerInvariant()));
        _condition.Say(viewData.ShowMedal ? KalnLocalization.Survival.Milestone_Condition : KalnLocalization.Survival.Milestone_RarityUp_Condition, wave.Index);
        // Progress is shown only during a battle; the preview leaves out the count.
        _count.SceneObject.SetActive(viewData.IsInBattle);
        // A medal counts waves and a rarity counts enemies. For a medal at index 4 with 3 waves
        // finished, the numbers are 3 and 5; for a rarity they are the killed and all enemies of
        // that one wave.
        if (viewData.ShowMedal) _count.Say(KalnLocalization.Survival.Milestone_Condition_Count, finished, wave.Index + 1);
        else _count.Say(KalnLocalization.Survival.Milestone_RarityUp_Condition_Count, wave.GetTotalEnemiesKilled(), wave.GetTotalMaxEnemies());
        // A medal needs all waves until then, a rarity only its own.
        _tick.SetActive(rewards != null && (viewData.ShowMedal ? finished == wave.Index + 1 : wave.IsDefeated()));
        // Without rewards nothing is added, and the tick above stays off too, even if the wave is
        // defeated.
        foreach (var reward in rewards ?? []) _rewards.Add().Show(reward, default);
    }

    protected override void Build()
    {
        var row = this.AsRow(14, "pill");
        row.Padding = new(24, 24, 10, 10);
        _icon = Sign("medal", "white", row, 60);
        _condition = Text("", "body", row).Grow();
        _count = Text("", "number", row);
        _tick = Sign("check", "green+20", row, 44).SceneObject;
        _rewards = new(this, Row(row, 10), RewardSize, RewardSize);
        this.Tell(() => TooltipManager?.ShowDynamicTooltip(SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.SurvivalMilestoneIcon(_viewData), replaceExistingTooltip: true));
    }
}
