/*
 * Builds and fills the popups shown before a battle against waves or for a treasure beach chest,
 * the list of waves during a battle, and the bag of dropped loot. The abstract popup owns the
 * heading, the hero and token facts and the start button. A subclass calls BuildHead first and
 * BuildStart last in its Build; its show method fills the content, then calls ShowStart and
 * AnimateShow. A tap on start passes the check for an ended event before it reaches the subclass's
 * HandleOnStartBattleTapped. List widgets are pooled, so old ones are returned before new ones are
 * added, and their Show must overwrite whatever an earlier use left.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and kept in the property's backing field, so later accesses get the
    /// same popup.
    /// </summary>
    public IMenu<WavesBattlePreviewPopup> wavesPreview => field ??= Create<WavesBattlePreviewPopup>();
    public IMenu<TreasureBeachBattlePreviewPopup> treasureBeachPreview => field ??= Create<TreasureBeachBattlePreviewPopup>();
    public IMenu<TreasureBeachLootBagPopup> treasureBeachLootBag => field ??= Create<TreasureBeachLootBagPopup>();
}

/// <summary>What the previews of modes with battle tokens share: who may fight, the tokens, and the start.</summary>
public abstract class ATokenBattlePreviewPopup : PanelPopup
{
    /// <summary>
    /// The width for widgets that span the body, 80 less than Width; a change to one calls for a
    /// change to the other.
    /// </summary>
    protected const float Inner = 952;

    /// <summary>
    /// Polled in OnFrame, so that the cost and the countdown are rebuilt about once a second and
    /// not in each frame.
    /// </summary>
    private readonly IntervalScheduler _everySecond = new(1);
    /// <summary>
    /// Sits on the Button of _battle: this one handles the tap and the connection, while _battle
    /// carries the cost and the look.
    /// </summary>
    private OnlineOfflineButton _start = null!;
    private CostButton _battle = null!;
    /// <summary>
    /// Kept from ShowStart, because ShowCost runs again from OnFrame, where nobody passes the
    /// number of heroes.
    /// </summary>
    private bool _hasHeroes;
    private Fact _tokens = null!;

    protected TextLabel Head { get; private set; } = null!;
    protected Fact Heroes { get; private set; } = null!;
    protected RelevantLiveEventsWidget LiveEvents { get; private set; } = null!;

    protected override float Width => 1032;
    /// <summary>
    /// Null means that a battle costs no token: ShowCost then treats it as affordable and hides the
    /// token fact.
    /// </summary>
    protected abstract IAbstractStaminaProgression? Tokens { get; }
    /// <summary>
    /// Called anew for the sign, for a tap on the tokens and at each refresh of the cost, so an
    /// override should stay cheap and free of side effects.
    /// </summary>
    protected virtual ATokenWidgetVisuals CreateTokenVisuals() => new LegendaryEventTokenWidgetVisuals();

    /// <summary>None where tokens never stop coming.</summary>
    protected virtual LiveEventId? LiveEvent => null;

    /// <summary>An event may end while the player reads. A battle would take a token then and bring nothing.</summary>
    protected virtual bool IsEventOver => false;

    /// <returns>Where more can stand beside the heroes and tokens.</returns>
    protected HorizontalLayout BuildHead()
    {
        Head = Text("", "title.center", Body);
        var facts = Row(Body, 16);
        Heroes = Fact.Create("people", "text", facts, HandleOnRemainingUnitsAmountTapped);
        // The sign is chosen once, while building. The visuals for the tooltip are made at the
        // tap, so that they get the Tokens of that moment.
        _tokens = Fact.Create(CreateTokenVisuals().Sign, facts, anchor =>
        {
            var visuals = CreateTokenVisuals();
            visuals.Init(TooltipManager, Tokens);
            visuals.HandleOnBattleTokensTapped(anchor);
        });
        return facts;
    }

    /// <summary>
    /// Must run in Build, after BuildHead: ShowCost needs the token fact from there as well as the
    /// button made here, and OnFinishedHiding needs the start button and the live events.
    /// </summary>
    protected void BuildStart()
    {
        LiveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        LiveEvents.Init(Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker);
        // The click handler is empty on purpose, since the OnlineOfflineButton placed on the same
        // Button takes the tap.
        _battle = CostButton.Create("UI/BattlePreviewPopup_Battle", "button.primary", Body, () => { });
        _battle.Breathe(0.012f);
        _start = OnlineOfflineButton.On(_battle.Get<Button>()!);
        _start.Init(
            success =>
            {
                // Some battles take their token with this tap.
                if (HasJustOpened) return;
                // Only a successful tap is told that the event is over. A failed one still goes to
                // the subclass with false, so each override has to deal with that itself.
                if (success && IsEventOver) Tell(TermOf(KalnLocalization.LegendaryEvent.EventIsOver));
                else HandleOnStartBattleTapped(success);
            }, FlyoutManager);
    }

    protected UserProgression Player => Menus.Player;

    /// <param name="hasHeroes">Or a tap only tells who is missing.</param>
    protected void ShowStart(bool isThere, bool isOnlineOnly = false, bool hasHeroes = true)
    {
        // The visibility and _hasHeroes must both be set before ShowCost, which reads them; a
        // hidden button also hides the token fact.
        _battle.SceneObject.SetActive(isThere);
        _hasHeroes = hasHeroes;
        ShowCost();
        _start.Show(isOnlineOnly);
    }

    /// <summary>Red for those who have no token, and then it tells when there will be one.</summary>
    protected void ShowCost()
    {
        var tokens = Tokens;
        // Null compares as different from false, so without a token progression the battle counts
        // as affordable; only a definite false blocks it.
        var hasToken = tokens?.CanSpendDefaultAmount() != false;
        _battle.Show(Cost.BattleToken(CreateTokenVisuals(), () => hasToken));
        _battle.ShowReady(_hasHeroes && hasToken && !IsEventOver);
        // The tokens matter only beside a start button, so during a battle the fact disappears
        // although Tokens is not null.
        _tokens.SceneObject.SetActive(tokens != null && _battle.SceneObject.ActiveSelf);
        if (tokens == null) return;
        // The countdown needs all three: no token to spend, regeneration running, and an event
        // that will still give tokens. Otherwise the plain amount is shown, such as 2 of 3, or 0
        // of 3 once the tokens are over.
        if (!hasToken && tokens.IsRegenerating() && !EventTokens.AreOver(Player, tokens, LiveEvent)) _tokens.Say(false, "UI/BattleTokens_Next", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(tokens.TimeUntilNextIncrease())));
        else _tokens.Say(false, "UI/BattleTokens_Named", ("AMOUNT", tokens.GetCurrentAmount()), ("MAX", tokens.GetMaxAmount()));
    }

    protected override void OnFrame()
    {
        // The hidden check comes first, so a closed popup neither asks the scheduler nor rebuilds
        // the cost.
        if (!IsHidden() && _everySecond.IsScheduled()) ShowCost();
    }

    protected void TellOfTokens() => Tell(EventTokens.GetReason(Player, Tokens, LiveEvent));
    protected void Tell(string flyout) => FlyoutManager?.ShowGenericMessage(flyout, _battle.SceneObject);

    /// <summary>
    /// Receives the result of the online/offline button, including false, on which an override must
    /// not start a battle.
    /// </summary>
    public abstract void HandleOnStartBattleTapped(bool success);
    public abstract void HandleOnRemainingUnitsAmountTapped(SceneObject anchor);

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // Done only once the hiding has finished, so that both stay in place while the popup
        // closes. The next showing calls Show on them again.
        _start.Hide();
        LiveEvents.Hide();
    }
}

/// <summary>The waves of a battle one by one, before it and while it goes on.</summary>
public sealed class WavesBattlePreviewPopup : ATokenBattlePreviewPopup
{
    /// <summary>
    /// StartBattle asks nothing more of the popup. OutOfBattleTokens makes it tell the reason, and
    /// NotEnoughUnitsWithMinPowerLevel makes it close.
    /// </summary>
    public enum OnStartBattlePressedResult { StartBattle = 0, OutOfBattleTokens = 1, NotEnoughUnitsWithMinPowerLevel = 2 }
    public enum Usage { BattlePreviewPopup = 0, Ingame = 1 }

    private WidgetList<WavesInfoContainer> _waves = null!;
    /// <summary>
    /// Null during a battle, which makes HandleOnStartBattleTapped do nothing.
    /// </summary>
    private Func<OnStartBattlePressedResult>? _onStartBattlePressed;
    private Usage _usage;
    private int _trackIndex, _tierIndex;
    /// <summary>
    /// Set only by ShowInGame and read only while _usage is Ingame; in a preview they may be null
    /// or still hold the lists of an earlier battle.
    /// </summary>
    private List<string> _defeatedUnitIds = null!, _fightingUnitIds = null!, _remainingUnitIds = null!;

    protected override IAbstractStaminaProgression Tokens => Player.WavesProgression.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals CreateTokenVisuals() => new WavesTokenWidgetVisuals();

    /// <param name="onStartBattlePressed">Tells what keeps the battle from starting.</param>
    public void ShowBattlePreviewPopup(
        int trackIndex, int tierIndex, int battleIndex, int eligibleUnitAmount, List<WaveState> waveStates, Func<OnStartBattlePressedResult> onStartBattlePressed, bool isOnlineOnly)
    {
        (_usage, _trackIndex, _tierIndex, _onStartBattlePressed) = (Usage.BattlePreviewPopup, trackIndex, tierIndex, onStartBattlePressed);
        // One minimum serves both the hero fact and the start button. With a minimum of 5 and 3
        // eligible heroes, the button is shown but not ready.
        var least = Player.WavesProgression.GetRequiredUnitAmountToPlayTier();
        ShowWaves(tierIndex, battleIndex, eligibleUnitAmount, least, waveStates);
        ShowStart(isThere: true, isOnlineOnly, eligibleUnitAmount >= least);
        AnimateShow();
    }

    public void ShowInGame(int tierIndex, int battleIndex, List<string> defeatedUnitIds, List<string> fightingUnitIds, List<string> remainingUnitIds, List<WaveState> waveStates)
    {
        (_usage, _onStartBattlePressed) = (Usage.Ingame, null);
        (_defeatedUnitIds, _fightingUnitIds, _remainingUnitIds) = (defeatedUnitIds, fightingUnitIds, remainingUnitIds);
        // The minimum is 0 because the battle is already running and no entry condition applies
        // any more.
        ShowWaves(tierIndex, battleIndex, fightingUnitIds.Count + remainingUnitIds.Count, 0, waveStates);
        // Has to follow ShowWaves, which has just written the sum. With 4 heroes fighting and 7
        // remaining, the 11 gives way to a text about the 4.
        Heroes.Say(false, "UI/Survival_HeroesFighting", ("AMOUNT", fightingUnitIds.Count));
        ShowStart(isThere: false);
        AnimateShow();
    }

    public override void HandleOnStartBattleTapped(bool success)
    {
        if (!success || _onStartBattlePressed == null) return;
        // The callback decides at the tap, so the answer can differ from what the button showed at
        // its last refresh.
        var result = _onStartBattlePressed();
        if (result == OnStartBattlePressedResult.OutOfBattleTokens) TellOfTokens();
        else if (result == OnStartBattlePressedResult.NotEnoughUnitsWithMinPowerLevel) AnimateHide();
    }

    public override void HandleOnRemainingUnitsAmountTapped(SceneObject anchor)
    {
        // Before a battle the tooltip explains the restriction of the track and tier; during one
        // it lists the heroes by their fate, from the lists given to ShowInGame.
        if (_usage == Usage.BattlePreviewPopup)
        {
            TooltipManager.ShowCharacterRestrictionForWavesBattle(anchor, Player.UnitProgression, Player.WavesProgression, _trackIndex, _tierIndex);
            return;
        }
        TooltipManager.ShowHeroGrid(
            anchor, ArrowPosition.Down,
            [
                Heroes("FightingUnitsTitle", _fightingUnitIds, true), Heroes("RemainingUnitsTitle", _remainingUnitIds, true), Heroes("DefeatedUnitsTitle", _defeatedUnitIds, false),
            ]);

        // Inside this method the name hides the Heroes property. The title is the end of a
        // localization key, so renaming one here breaks its text.
        static TooltipManager.UnitGridRow Heroes(string title, List<string> units, bool isAlive) => new(
            text => text.Show("UI/WavesGameMode_BattlePreviewPopup_Ingame_Tooltip_" + title), units.ConvertAll(unit => new DynamicTooltipUnitGrid.UnitData(unit, isAlive)));
    }

    protected override void Build()
    {
        // BuildHead returns the row of facts, so the info sign stands beside the heroes and
        // tokens.
        var info = Sign("info", "muted+30", BuildHead(), 52);
        info.Tell(() => TooltipManager?.ShowTitleDescription(info.SceneObject, ArrowPosition.Down, (title, text) =>
        {
            title.Show("UI/GameMode_Screen_Waves_Title");
            text.Show("UI/WavesGameMode_Description");
        }));
        _waves = new(this, Stack(Body, 12));
        BuildStart();
    }

    private void ShowWaves(int tierIndex, int battleIndex, int heroes, int least, List<WaveState> waveStates)
    {
        // Without this, the waves of the last showing would stay in the list above the new ones.
        ReturnAllTrackedInstancesToPool();
        Head.Say(KalnLocalization.Waves.BattleTitleLong, tierIndex, battleIndex);
        Heroes.SayHeroes(heroes, least);
        foreach (var wave in waveStates) _waves.Add().Show(wave);
        LiveEvents.Show(GameMode.Waves, true, RelevantLiveEventsWidget.Context.BattleScreen);
    }
}

/// <summary>One wave: when it comes, who is in it, and what beating it gives.</summary>
public sealed class WavesInfoContainer : PoolableWidget
{
    private const float FaceSize = 104;

    private TextLabel _title = null!, _when = null!, _points = null!;
    private Image _tick = null!;
    private WidgetList<WavesUnitContainer> _enemies = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    /// <summary>
    /// Kept, with _explain, for the tap handler, which is attached once in Build but must speak of
    /// the wave shown now.
    /// </summary>
    private WaveState _wave;
    private Func<WaveState, DynamicTooltipDefinition>? _explain;

    /// <param name="explain">What makes up the points of the wave; none where kills bring none.</param>
    public void Show(WaveState wave, Func<WaveState, DynamicTooltipDefinition>? explain = null)
    {
        (_wave, _explain) = (wave, explain);
        _title.Say(KalnLocalization.Waves.WaveTitle, wave.Index);
        // Without a current round there is no battle, and only the round of arrival is told. In a
        // battle, defeat is tested first, then ongoing; a wave of round 5 seen in round 3 reaches
        // the last case, which names both rounds.
        if (wave.CurrentRound is not { } round) _when.Say(KalnLocalization.Waves.BattlePreviewPopup_RoundInfo, wave.Round);
        else if (wave.IsDefeated()) _when.Say(KalnLocalization.Waves.BattlePreviewPopup_RoundInfo_DefeatedWave);
        else if (wave.IsOngoing()) _when.Say(KalnLocalization.Waves.BattlePreviewPopup_RoundInfo_OngoingWave);
        else _when.Say(KalnLocalization.Waves.BattlePreviewPopup_RoundInfo_FutureWave, wave.Round, round);
        _tick.SceneObject.SetActive(wave.IsInBattle() && wave.IsDefeated());
        _points.SceneObject.SetActive(explain != null);
        _points.Say("UI/LegendaryEvent_WavePoints", ("POINTS", Numbers.Write(wave.GetTotalEnemyPoints())));
        foreach (var enemy in wave.Enemies) _enemies.Add().Show(enemy, showsPoints: explain != null);
        // A reward already collected stays visible, greyed out and ticked, so the player sees that
        // it will not come again.
        if (wave.OneTimeReward is { Reward: { Reward: not null } once } won) _rewards.Add().Show(once, new() { ShowGreyedOut = won.IsAlreadyCollected, ShowCheckmark = won.IsAlreadyCollected });
        // GetUiWaveState passes a default PossibleReward for a wave without a regular reward,
        // hence the check of the inner Reward.
        if (wave.RecurringReward is { Reward: not null } always) _rewards.Add().Show(always, default);
    }

    protected override void Build()
    {
        this.AsRow(12, "line");
        var left = Stack(this, 4);
        var head = Row(left, 8);
        _title = Text("", "heading", head);
        _tick = Sign("check", "green+20", head, 40);
        _when = Text("", "caption", left).In("gold+30");
        _points = Text("", "caption", left).In("cyan+30");
        // The fixed minimum without flexible width leaves the spare room to the enemy grid, which
        // grows.
        var narrow = left.SceneObject.Add<LayoutElement>();
        (narrow.MinWidth, narrow.FlexibleWidth) = (190, 0);
        left.Tell(() =>
        {
            if (_explain != null) TooltipManager?.ShowDynamicTooltip(left.SceneObject, ArrowPosition.Down, _explain(_wave), replaceExistingTooltip: true);
        });
        // The extra 22 in height is the strip that WavesUnitContainer keeps free below the face
        // for the amount.
        _enemies = new(this, Grid(Stack(this).Grow(), FaceSize, 12), FaceSize, FaceSize + 22);
        _rewards = new(this, Row(this, 8), FaceSize, FaceSize);
    }
}

/// <summary>Enemies of one kind in a wave.</summary>
public sealed class WavesUnitContainer : PoolableWidget
{
    private Image _face = null!, _kill = null!;
    private TextLabel _amount = null!, _points = null!, _level = null!;
    private IUnitModel _unit = null!;
    /// <summary>
    /// Null when no points are shown; the tooltip receives it as it is.
    /// </summary>
    private int? _killPoints;

    /// <param name="showsPoints">Each kill brings some.</param>
    public void Show(WaveUnitState state, bool showsPoints = false)
    {
        // The other overload resets the pooled widget, so it must run before the battle texts and
        // points are added. With 5 enemies and 2 killed it gets 3, and the amount then becomes
        // 2/5; with all 5 killed it gets 0 and darkens the face.
        Show(state.Unit, state.MaxAmount - (state.AmountKilled ?? 0));
        if (state.IsInBattle())
        {
            _amount.Say($"{state.AmountKilled}/{state.MaxAmount}");
            _amount.In(state.IsDefeated() ? "green+35" : "gold");
        }
        if (!showsPoints) return;
        _killPoints = state.PointsPerUnit;
        _points.Text = $"{state.PointsPerUnit}";
        _kill.SceneObject.SetActive(true);
    }

    /// <param name="amount">None left are dark.</param>
    public void Show(IUnitModel unit, int amount)
    {
        (_unit, _face.Sprite, _face.Color) = (unit, RewardWidget.PictureOf(unit.Id), amount > 0 ? Color.White : Theme.Color("muted/60"));
        _amount.Say(KalnLocalization.Ui.HeroLineupPortrait_Amount, amount);
        _level.Text = $"{unit.GetLevel()}";
        // Undoes the gold or green that an earlier use in a battle may have left; the points and
        // the skull are cleared for the same reason.
        _amount.In("text");
        (_killPoints, _points.Text) = (null, "");
        _kill.SceneObject.SetActive(false);
    }

    protected override void Build()
    {
        _face = Shape.New<Image>("Face", "", this).Stretch(0, 22, 0, 0);
        Shape.New<Image>("Frame", "frame.enemy", _face).Stretch(-3, -3, -3, -3);
        _amount = Text("", "number.center", Panel("plate", _face, Align.LowerCenter, 0, -22, 68, 52), Align.MiddleCenter, 0, 0, 60, 38, Align.MiddleCenter);
        _points = Text("", "number", _face, Align.UpperRight, -2, -4, 44, 32, Align.MiddleCenter).In("gold").Rim();
        // Else the number could be taken for another level.
        _kill = Picture(SoftArt.Get("skull"), _face, Align.UpperRight, -8, -34, 32, 32);
        // The same enemies may come at different levels.
        _level = Text("", "caption.center", Panel("plate", _face, Align.UpperLeft, -4, 10, 46, 40), Align.MiddleCenter, 0, 0, 40, 30, Align.MiddleCenter).In("text");
        // Attached once, but reads the unit and points at the tap, so a reused widget explains its
        // current enemy.
        this.Tell(() => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(SceneObject, _unit, _killPoints));
    }
}

/// <summary>A chest of the treasure beach: how much is left to break, and who keeps it.</summary>
public sealed class TreasureBeachBattlePreviewPopup : ATokenBattlePreviewPopup
{
    private const float FaceSize = 132, RewardWidth = 132, RewardHeight = 138;

    private ProgressBarWithDamageCounter _health = null!;
    private WidgetList<RewardWidget> _chest = null!;
    private WidgetList<WavesUnitContainer> _enemies = null!;
    private Action? _onPlayClicked;
    private int _trackIndex;

    protected override IAbstractStaminaProgression Tokens => Player.TreasureBeachProgression.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals CreateTokenVisuals() => new TreasureBeachTokenWidgetVisuals();

    public void Show(int trackIndex, int tierIndex, ITreasureBeachBattleModel battle, int eligibleUnitAmount, Action onPlayClicked, bool isOnlineOnly)
    {
        (_trackIndex, _onPlayClicked) = (trackIndex, onPlayClicked);
        ReturnAllTrackedInstancesToPool();
        Head.Say(KalnLocalization.TreasureBeach.BattleTitleLong, tierIndex, battle.Index);
        var least = Player.TreasureBeachProgression.GetRequiredUnitAmountToPlay();
        Heroes.SayHeroes(eligibleUnitAmount, least);
        _health.Show(battle.Health, battle.DamageDealt);
        // Merges the waves, so 3 of a kind in one and 2 in another become one face with 5. The
        // first enemy's model stands for the whole group, including its level.
        foreach (var same in battle.Waves.SelectMany(wave => wave.Enemies).GroupBy(enemy => enemy.ConfigUnitId)) _enemies.Add().Show(same.First().Model, same.Count());
        // The source is set on a copy, which leaves the progression's own reward as it was.
        foreach (var reward in Player.TreasureBeachProgression.GetChestRewards(trackIndex, tierIndex, battle.Index)) _chest.Add().Show(reward with { Source = LootSource.Chest }, default);
        LiveEvents.Show(GameMode.TreasureBeach, true, RelevantLiveEventsWidget.Context.BattleScreen);
        ShowStart(isThere: true, isOnlineOnly, eligibleUnitAmount >= least);
        AnimateShow();
    }

    public override void HandleOnStartBattleTapped(bool success)
    {
        if (!success) return;
        // Tokens are checked again at the tap, since the refresh of the button may lie up to a
        // second back.
        if (Tokens.CanSpendDefaultAmount()) _onPlayClicked?.Invoke();
        else Tell("UI/GuildBossBattleBriefingPopup_BattleButton_OutOfBattleTokens_Flyout");
    }

    public override void HandleOnRemainingUnitsAmountTapped(SceneObject anchor) =>
        TooltipManager.ShowCharacterRestrictionTreasureBeach(anchor, Player.UnitProgression, Player.TreasureBeachProgression, _trackIndex);

    protected override void Build()
    {
        BuildHead();
        _health = ProgressBarWithDamageCounter.Create<TreasureBeachProgressBarWithDamageCounterVisuals>(Section("UI/TreasureBeach_ProgressBar_Title", Body), Inner, 60, "UI/DamageBar_SoFar");
        _health.Init(TooltipManager);
        Text(KalnLocalization.Tooltips.TreasureBeach_Tooltip_BattlePreview, "body", Body).In("muted+20");
        _enemies = new(this, Grid(Section("UI/BattlePreviewPopup_Enemies", Body), FaceSize, 18), FaceSize, FaceSize + 22);
        _chest = new(this, Grid(Section("UI/TreasureBeach_InTheChest", Body), RewardWidth, 18), RewardWidth, RewardHeight);
        BuildStart();
    }
}

/// <summary>What enemies have dropped so far.</summary>
public sealed class TreasureBeachLootBagPopup : PanelPopup
{
    private WidgetList<RewardWidget> _rewards = null!;
    private SceneObject _nothing = null!;

    protected override string Title => "UI/TreasureBeach_LootBag";

    public void Show(List<Reward> rewards)
    {
        ReturnAllTrackedInstancesToPool();
        // Not pooled but built once, so it has to be switched both on and off at each showing.
        _nothing.SetActive(rewards.Count == 0);
        foreach (var reward in rewards.Sum()) _rewards.Add().Show(reward, new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.AlwaysShowAmount, HideGreenDot = true });
        AnimateShow();
    }

    protected override void Build()
    {
        _nothing = Text("UI/TreasureBeach_LootBag_Empty", "body.center", Body).In("muted+20").SceneObject;
        _rewards = new(this, Grid(Body, 172, 20), 172, 178);
    }
}
