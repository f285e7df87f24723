/*
 * Shows the result of a guild war attack in two parts: Show fills the screen from the battle's own
 * data, and ShowAsyncData later adds the score, the reward and the standing of the war. Until
 * ShowAsyncData or ShowNoAnswer is called, the continue button stays busy. Meanwhile the steps run
 * as a chain in which each gets the next as its callback: open, XP, continue, debuff. The debuff
 * step needs the server data, which may arrive before or after it, so _asyncData is shared between
 * both paths and ShowAsyncData enters the step again if it is already current. Init must run
 * before Show.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// The steps are registered and looked up by type, so each needs a class of its own even where it
/// adds nothing to its base.
/// </summary>
public sealed class GuildWars_State_1_Open : OpenState;
public sealed class GuildWars_state_2_UpdateXp : UpdateXpState;
public sealed class GuildWars_State_3_Continue : ButtonsState;

/// <summary>Shows how much the attack has weakened the defenders for the next attacks. The data comes from the server.</summary>
public sealed class GuildWars_State_4_AttemptsDebuff : TimelineControlledScreenBaseState
{
    /// <summary>Does nothing without data. The step is entered again when the data has arrived.</summary>
    public void Enter(AttemptDebuffInfo? debuff, GuildWarsAttemptDebuffWidget attemptDebuffWidget, List<GuildWarsWarZoneUnitWidget> enemies)
    {
        if (debuff == null) return;
        base.Enter();
        // Replaces the counter from before this battle, which Show has put here, with the one from
        // the server.
        attemptDebuffWidget.Show(debuff.AttemptDebuffCounter, GuildWarsAttemptDebuffWidget.GetReduction(debuff.AttemptDebuffCounter, debuff.DebuffPercentage));
        // Portraits and units are matched by index, so both lists must have the same order. The
        // shorter list sets the limit: with 5 portraits and 3 units, the last 2 portraits stay as
        // they are.
        for (var i = 0; i < Math.Min(enemies.Count, debuff.units.Count); i++)
        {
            // A portrait without data or without a unit has nothing to compare with and is
            // skipped, but its index is still used up, so the later pairs stay right.
            if (enemies[i].LastData is not { Unit: { } unit } last) continue;
            // The health at the start is found by undoing the change of this battle: a
            // RemainingHealth of 300 with a HealthChange of -200 gives 500. If the last data is of
            // another type, the change counts as 0.
            var (change, healthAtStart) = (debuff.units[i], unit.RemainingHealth - ((last as GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff)?.HealthChange ?? 0));
            // The click handler, the disabled look and the text setting are carried over from the
            // last data, so that only the health display changes. The list holds no machine of
            // war, hence the fixed false.
            enemies[i].Show(new GuildWarsWarZoneUnitWidget.ViewDataAfterAttemptDebuff(
                unit, last.OnClick,
                new(change.MaxHealthBeforeDebuff, change.MaxHealthAfterDebuff, healthAtStart, change.HealthWhenBattleEnded, change.HealthAfterDebuff), last.Disabled,
                last.ShowProgressBarText), isMachineOfWar: false, skipAnimationDelay: true);
        }
    }
}

/// <summary>The result of an attack in a guild war. It can be left only after the score has come from the server.</summary>
public sealed class GuildWarsBattleEndScreen : ModeEndScreen
{
    /// <param name="IsTimeOver">Whether some defenders have survived until the end. The damage to them still counts.</param>
    /// <param name="SlotIndex">The number of the slot, counted from 0.</param>
    /// <param name="AttemptDebuffCounter">The number of attacks on these defenders before this battle.</param>
    public sealed record ViewData(
        bool DidWin, bool IsTimeOver, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) UnitResults, string? EnemyPlayerName, AvatarData? EnemyPlayerAvatar,
        int EnemyPower, int PreviousEnemyPower, int SlotIndex, int AttemptDebuffCounter, int AttemptDebuffPercentage,
        List<GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff> Enemies, GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff? EnemyMachineOfWar, Action OnScreenClosed,
        Action<Transform>? OnPowerLevelClicked, Action<Transform>? OnRewardClicked, Action<Transform>? OnScoreClicked, List<AModifier>? Modifiers);

    /// <summary>The part of the data that comes from the server.</summary>
    /// <param name="VsWidgetData">Null if the war has ended meanwhile.</param>
    public sealed record AsyncViewData(
        GuildWarsVsWidget.ViewData? VsWidgetData, GuildWarBattleScoreBreakdown? battleScoreBreakdown, GuildWarCurrencyBreakdown currencyBreakdown, AttemptDebuffInfo? attemptDebuffInfo);

    /// <summary>
    /// Build sets the widget fields from here to ContinueButton. Before that they are null in spite
    /// of their types.
    /// </summary>
    internal SceneObject[] ObjectsToActiveWhenWon = null!, ObjectsToActiveWhenDefeated = null!, ObjectsToActiveWhenTimeIsOver = null!;
    /// <summary>
    /// Waiting objects show until there is an answer, loaded objects only after ShowAsyncData. When
    /// the server doesn't answer, both groups are hidden.
    /// </summary>
    internal List<SceneObject> WaitingObjects = [], LoadedObjects = [];
    /// <summary>
    /// The texts for a gain and for no gain exclude each other. For the score, both stay hidden as
    /// long as it is unknown.
    /// </summary>
    internal SceneObject EnemyMachineOfWarSpacer = null!, ScoreText = null!, NoScoreText = null!, RewardText = null!, NoRewardText = null!, NoAnswerText = null!;
    internal GuildWarsAttemptDebuffWidget AttemptDebuffWidget = null!;
    internal TextLabel PlayerNameLabel = null!;
    internal PlayerAvatarWidget PlayerAvatarWidgetTemplate = null!;
    internal RectTransform PlayerAvatarWidgetContainer = null!, EnemyUnitPortraitContainer = null!;
    internal GuildWarsWarZoneUnitWidget EnemyUnitPortraitTemplate = null!;
    internal Localize EnemyPower = null!, EnemySlotIndex = null!, ScoreAmountText = null!, RewardAmountText = null!;
    internal GuildWarsVsWidget GuildWarsVsWidget = null!;
    internal OnlineOfflineButton ContinueButton = null!;
    /// <summary>
    /// The defenders' portraits in the order of ViewData.Enemies, without the machine of war. The
    /// debuff step relies on this order.
    /// </summary>
    private readonly List<GuildWarsWarZoneUnitWidget> _enemyPortraits = [];
    /// <summary>
    /// Null before the first Show and again after hiding, so the tap handlers check it.
    /// </summary>
    private ViewData? _data;
    /// <summary>
    /// Null from Show until the server data arrives. The debuff step takes null as a sign to do
    /// nothing yet.
    /// </summary>
    private AsyncViewData? _asyncData;

    protected override string LevelUpTextureName => "WavesBattleEndLevelUpEffect";

    /// <summary>
    /// Needs the widgets that Build creates, so it can't run before Build.
    /// </summary>
    public void Init(
        ITooltipManager tooltipManager, ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker)
    {
        AttemptDebuffWidget.Init(tooltipManager);
        GuildWarsVsWidget._widgetPool = WidgetPool;
        // Taps come back through the overload with isValid, which drops them while the button is
        // busy.
        ContinueButton.Init(HandleOnContinueTapped, FlyoutManager);
        InitMode(GuiId.GuildWarsBattleEndScreen, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    /// <summary>
    /// Resets whatever an earlier result may have left visible, fills in the local data and starts
    /// the steps. ShowAsyncData must come after it, because _asyncData is cleared here.
    /// </summary>
    public void Show(ViewData data)
    {
        Begin(data.OnScreenClosed, null);
        (_data, _asyncData) = (data, null!);
        ContinueButton.Show(isOnlineOnly: false);
        // A counter of 0 means these are the first attacks on the defenders, so there is no
        // reduction to show.
        if (data.AttemptDebuffCounter != 0) AttemptDebuffWidget.Show(data.AttemptDebuffCounter, GuildWarsAttemptDebuffWidget.GetReduction(data.AttemptDebuffCounter, data.AttemptDebuffPercentage));
        else AttemptDebuffWidget.Hide();
        // Keeps the player here until ShowAsyncData or ShowNoAnswer releases the button.
        ContinueButton.SetBusy(true);
        WaitingObjects.SetActive(true);
        LoadedObjects.SetActive(false);
        NoAnswerText.SetActive(false);
        // Null hides both the score and the text for no score, since neither is known yet.
        ShowScore(null);
        ObjectsToActiveWhenWon.SetActive(data.DidWin);
        // A lost battle counts as a defeat only if time was left. With DidWin false and IsTimeOver
        // true, the headline for the time shows alone.
        ObjectsToActiveWhenDefeated.SetActive(!data.DidWin && !data.IsTimeOver);
        ObjectsToActiveWhenTimeIsOver.SetActive(data.IsTimeOver);
        // Units that have fought can't fight again in this war.
        var (heroes, machine) = data.UnitResults;
        Conclude(data.DidWin, heroes);
        ShowHeroes(heroes, data.Modifiers, result => !result.IsDead);
        // True for an empty list as well.
        var allDead = heroes.TrueForAll(result => result.IsDead);
        // The machine of war is used up as soon as one hero has survived: with 4 of 5 heroes dead,
        // allDead is false and it is shown exhausted and disabled. The arguments are evaluated
        // only if there is a widget, so machine isn't null there.
        AddMachineOfWar(machine)?.ShowWithoutXp(machine!.UnitModel, allDead, data.Modifiers.Has(ModifierType.unitXp), isExhausted: !allDead, isDisabled: !allDead);
        // Each attack brings points for the battle pass.
        ShowRelevantLiveEvents(GameMode.GuildWars, hasPassPoints: true);
        ShowEnemyPlayer(data);
        Show();
        ShowEnemies(data);
        State_1_Open();
    }

    public void ShowAsyncData(AsyncViewData asyncViewData)
    {
        // Must be stored before the last line of this method, because the debuff step reads it
        // from the field.
        _asyncData = asyncViewData;
        ContinueButton.SetBusy(false);
        WaitingObjects.SetActive(false);
        // Must come before the war widget is handled below. That widget belongs to LoadedObjects,
        // so activating the group later would bring it back even when the war has ended.
        LoadedObjects.SetActive(true);
        ShowScore(asyncViewData.battleScoreBreakdown);
        // A missing breakdown counts as 0 and leads to the text for no reward.
        var currency = asyncViewData.currencyBreakdown?.amount ?? 0;
        RewardText.SetActive(currency > 0);
        RewardAmountText.SceneObject.SetActive(currency > 0);
        NoRewardText.SetActive(currency <= 0);
        if (currency > 0) KalnLocalization.GuildWars.BattleEndScreen_RewardAmountText(RewardAmountText, currency);
        if (asyncViewData.VsWidgetData is { } sides) GuildWarsVsWidget.Show(sides);
        else GuildWarsVsWidget.SceneObject.SetActive(false);
        // If the debuff step was reached before the answer, it found no data and did nothing.
        // Entering it again plays it now. In an earlier step nothing is needed, as the chain will
        // get there with the data in place.
        if (_currentState is GuildWars_State_4_AttemptsDebuff) State_4_AttemptsDebuff();
    }

    /// <summary>Lets the player leave when the server doesn't answer, and says that the score is missing.</summary>
    public void ShowNoAnswer()
    {
        // LoadedObjects stays hidden as Show left it, and _asyncData stays null, so the debuff
        // step has no effect.
        ContinueButton.SetBusy(false);
        WaitingObjects.SetActive(false);
        NoAnswerText.SetActive(true);
    }

    /// <param name="isValid">False while the button is busy.</param>
    public void HandleOnContinueTapped(bool isValid)
    {
        if (isValid) HandleOnContinueTapped();
    }

    /// <summary>
    /// The three tap handlers do nothing if the screen has been hidden or the caller gave no
    /// callback.
    /// </summary>
    public void HandleOnPowerTapped(SceneObject button) => _data?.OnPowerLevelClicked?.Invoke(button.Transform);
    public void HandleOnScoreTapped(SceneObject button) => _data?.OnScoreClicked?.Invoke(button.Transform);
    public void HandleOnRewardTapped(SceneObject button) => _data?.OnRewardClicked?.Invoke(button.Transform);

    public void State_1_Open() => ExitPreviousAndGetState<GuildWars_State_1_Open>().Enter(this, State_2_UpdateXp);
    public void State_2_UpdateXp() => EnterXp<GuildWars_state_2_UpdateXp>(State_3_Continue);
    public void State_3_Continue() => ExitPreviousAndGetState<GuildWars_State_3_Continue>().Enter(this, State_4_AttemptsDebuff);
    /// <summary>
    /// The end of the chain. It can be entered twice, once without data by the continue step and
    /// once more by ShowAsyncData.
    /// </summary>
    public void State_4_AttemptsDebuff() => ExitPreviousAndGetState<GuildWars_State_4_AttemptsDebuff>().Enter(_asyncData?.attemptDebuffInfo, AttemptDebuffWidget, _enemyPortraits);

    protected override void Build()
    {
        ObjectsToActiveWhenWon = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        ObjectsToActiveWhenDefeated = BuildDefeat();
        ObjectsToActiveWhenTimeIsOver = [BuildHeadline("UI/GuildWars_BES_TimeOver", "enemy+30")];
        BuildWar(BuildSection("War"));
        BuildEnemy(BuildSection("Enemy", style: "card.enemy"));
        BuildHeroes();
        // The handler is empty because OnlineOfflineButton takes over the taps. Init gives it the
        // real one.
        var button = BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", () => { }, out _);
        ContinueButton = OnlineOfflineButton.On(button);
        AddState<GuildWars_State_1_Open>(0.6f, PoseOpening);
        AddState<GuildWars_state_2_UpdateXp>(0.2f);
        AddState<GuildWars_State_3_Continue>(0.3f, PoseButtons);
        // Lets the debuff widget pop up: time / 0.35 is 0.4 at a time of 0.14 and reaches 1 at
        // 0.35, before the 0.5 given for the step.
        AddState<GuildWars_State_4_AttemptsDebuff>(0.5f, time => AttemptDebuffWidget.Transform.LocalScale = Reveal.Pop(time / 0.35f, 1.6f));
    }

    protected override void ReturnAllTrackedInstancesToPool()
    {
        // The portraits go back to the pool with the other tracked instances. If they stayed in
        // the list, the next battle's portraits would be added behind them and the indexes would
        // no longer match the units of the debuff.
        _enemyPortraits.Clear();
        base.ReturnAllTrackedInstancesToPool();
    }

    protected override void HideInternal()
    {
        _data = null;
        base.HideInternal();
    }

    private void ShowScore(GuildWarBattleScoreBreakdown? score)
    {
        // Null compares as false both with > 0 and with <= 0, so an unknown score hides all three
        // objects, a score of 0 shows NoScoreText, and a score of 50 shows the sign and the
        // amount.
        ScoreText.SetActive(score?.scoreGained > 0);
        ScoreAmountText.SceneObject.SetActive(score?.scoreGained > 0);
        NoScoreText.SetActive(score?.scoreGained <= 0);
        if (score?.scoreGained > 0) KalnLocalization.GuildWars.BattleEndScreen_ScoreAmountText(ScoreAmountText, score.scoreGained);
    }

    private void ShowEnemyPlayer(ViewData data)
    {
        // An opponent without avatar data gets the unknown avatar in the default frame.
        WidgetPool.GetTrackedInstance(this, GuiId, PlayerAvatarWidgetTemplate, PlayerAvatarWidgetContainer)
            .Show(data.EnemyPlayerAvatar ?? new(AvatarData.UNKNOWN_AVATAR, AvatarData.DEFAULT_FRAME));
        PlayerNameLabel.Say(KalnLocalization.GuildWars.PlayerName(data.EnemyPlayerName));
        KalnLocalization.GuildWars.BattleEndScreen_PowerChanged(EnemyPower, data.EnemyPower, data.PreviousEnemyPower);
        KalnLocalization.GuildWars.BattleEndScreen_EnemySlotIndex(EnemySlotIndex, data.SlotIndex);
    }

    private void ShowEnemies(ViewData data)
    {
        foreach (var enemy in data.Enemies) _enemyPortraits.Add(Add(enemy, isMachineOfWar: false));
        EnemyMachineOfWarSpacer.SetActive(data.EnemyMachineOfWar != null);
        // Moves the spacer behind the defenders just added. This has to happen before the machine
        // of war is added, so that the gap lies between them.
        EnemyMachineOfWarSpacer.Transform.SiblingIndex = int.MaxValue;
        // This portrait is deliberately not put into _enemyPortraits, whose indexes must match the
        // defenders alone.
        if (data.EnemyMachineOfWar != null) Add(data.EnemyMachineOfWar, isMachineOfWar: true);
        ArrangePortraits(EnemyUnitPortraitContainer);

        GuildWarsWarZoneUnitWidget Add(GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff enemy, bool isMachineOfWar)
        {
            var widget = WidgetPool.GetTrackedInstance(this, GuiId, EnemyUnitPortraitTemplate, EnemyUnitPortraitContainer);
            widget.Show(enemy, isMachineOfWar, skipAnimationDelay: false);
            return widget;
        }
    }

    private void BuildWar(VerticalLayout section)
    {
        var waiting = Shape.New<RectTransform>("Waiting", "", section).Size(Inner, 148);
        Sign("again", "muted+30", waiting, Align.MiddleCenter, 0, 0, 72).SceneObject.Add<Turning>();
        WaitingObjects = [waiting.SceneObject];
        NoAnswerText = Text("UI/GuildWars_BES_NoAnswer", "body.center", section).SceneObject;
        GuildWarsVsWidget = GuildWarsVsWidget.Create(section, Inner);
        var gains = Shape.New<HorizontalLayout>("Gains", "", section).Size(Inner, 64);
        (gains.Spacing, gains.ChildAlignment) = (16, Align.MiddleCenter);
        (ScoreText, ScoreAmountText, NoScoreText) = Gain("star", "UI/GuildWars_BES_NoScore", HandleOnScoreTapped);
        (RewardText, RewardAmountText, NoRewardText) = Gain("coin", "UI/GuildWars_BES_NoReward", HandleOnRewardTapped);
        var coin = RewardText.Get<Image>()!;
        (coin.Sprite, coin.Color) = RewardWidget.SignOf(ResourceType.guildWarCurrency);
        // Everything that depends on the server's answer, so that Show and ShowAsyncData can
        // switch it as one group.
        LoadedObjects = [GuildWarsVsWidget.SceneObject, gains.SceneObject];

        (SceneObject, Localize, SceneObject) Gain(string sign, string nothing, Action<SceneObject> onTap)
        {
            // Two chips and the gap of 16 fill the row: if Inner were 1000, each would be 492
            // wide, and 492 + 16 + 492 is 1000.
            var chip = Shape.New<Image>(sign, "row", gains).Size((Inner - 16) / 2, 64);
            chip.RaycastTarget = true;
            chip.Tell(() => onTap(chip.SceneObject));
            // The first object returned is the sign and not a text, although the fields it ends up
            // in are called ScoreText and RewardText. The reward's sign gets the currency's sprite
            // and color afterwards.
            var text = Sign(sign, "gold", chip, Align.MiddleLeft, 18, 0, 42).SceneObject;
            // Lies over the same area as the sign and the amount, which is why the callers show
            // either this or those two.
            var none = LabelExtensions.Term("None", "body.center", chip, Align.MiddleCenter, 0, 0, 440, 46);
            none.Show(nothing);
            return (text, LabelExtensions.Term("Amount", "number", chip, Align.MiddleLeft, 74, 0, 390, 46, Align.MiddleLeft), none.SceneObject);
        }
    }

    private void BuildEnemy(VerticalLayout section)
    {
        var player = Shape.New<RectTransform>("Player", "", section).Size(Inner, 100);
        PlayerAvatarWidgetTemplate = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(this, 96, 96);
        PlayerAvatarWidgetContainer = Slot("Avatar", player, Align.MiddleLeft, 4, 0, 96, 96);
        PlayerNameLabel = Text("", "body", player, Align.UpperLeft, 118, -4, 400, 44);
        EnemySlotIndex = LabelExtensions.Term("Slot", "caption", player, Align.LowerLeft, 118, 6, 400, 40, Align.MiddleLeft);
        // The offset of 142 keeps the right edge free for AttemptDebuffWidget, which is placed
        // there below.
        var power = At(Shape.New<Image>("Power", "row", player), Align.MiddleRight, -142, 0, 290, 64);
        power.RaycastTarget = true;
        power.Tell(() => HandleOnPowerTapped(power.SceneObject));
        Sign("power", "gold", power, Align.MiddleLeft, 12, 0, 40);
        EnemyPower = LabelExtensions.Term("Amount", "number", power, Align.MiddleLeft, 60, 0, 224, 46, Align.MiddleLeft);
        AttemptDebuffWidget = GuildWarsAttemptDebuffWidget.Create(player, Align.MiddleRight, 0, 0);
        const float width = 152;
        // Has the same size as the grid's cells, so both must be changed together.
        EnemyUnitPortraitTemplate = PoolableWidget.CreateTemplate<GuildWarsWarZoneUnitWidget>(this, width, 252);
        var grid = Shape.New<GridLayout>("Defenders", "", section);
        (grid.CellSize, grid.Spacing, grid.ChildAlignment) = (new(width, 252), new(24, 8), Align.UpperCenter);
        EnemyUnitPortraitContainer = grid.RectTransform;
        EnemyMachineOfWarSpacer = BuildSpacer(grid);
    }
}
