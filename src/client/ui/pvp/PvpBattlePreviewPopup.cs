/*
 * Shows an opponent before an arena battle and reports the player's decision through one callback.
 * Build creates the widgets, and Show fills them after the pooled ones of the previous opponent
 * went back. A tap on the battle button reaches HandleOnStartBattleTapped through the
 * online/offline button; there WhyNoBattle decides between a message and the answer Accepted,
 * while closing the popup answers Dismissed. Accepting neither spends a token nor closes the popup
 * here, as the receiver of the callback goes on from there.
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
    /// Created at the first access and then kept, so that later callers get the same popup.
    /// </summary>
    public IMenu<PvpBattlePreviewPopup> pvpBattlePreviewPopup => field ??= Create<PvpBattlePreviewPopup>();
}

/// <summary>What a player is told before a battle of the arena: against whom, whether one can win, and what that does to the rating.</summary>
public sealed class PvpBattlePreviewPopup : PanelPopup
{
    private const string OutOfTokens = "UI/PvpBattlePreviewPopup_BattleButton_OutOfBattleTokens_Flyout";
    private const float AvatarSize = 132, FaceSize = 142, RewardWidth = 172, RewardHeight = 178, Inner = 952;

    /// <summary>
    /// Replaced by each Show, but not cleared after an answer. Accepted may therefore be followed
    /// by Dismissed if the popup is closed later, and the receiver must cope with both.
    /// </summary>
    private Action<PopupResult>? _onPlayBattleTapped;
    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private WidgetList<EnemyWidget> _enemies = null!;
    private Image _noMachine = null!;
    private WidgetList<RewardWidget> _event = null!;
    private TextLabel _name = null!, _rating = null!, _position = null!, _gain = null!, _loss = null!;
    private SceneObject _eventGroup = null!;
    private PowerBalance _balance = null!;
    private Fact _heroes = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private StaminaTokensWidget _tokens = null!;
    private CostButton _battle = null!;
    private OnlineOfflineButton _start = null!;

    private IPvpBattleTokenProgression Tokens => Menus.Player.pvpProgression.GetBattleTokenProgression();
    protected override float Width => 1032;

    /// <param name="onPlayBattleTapped">Whoever starts a battle may still close the popup afterwards.</param>
    public void Show(
        PvpEncounter pvpEncounter, List<IUnitModel> enemies, IUnitModel? enemyMachineOfWar, int maxAmountOfUnitsToBring, int playerPower, int enemyUnitsAccumulatedPower, int difficultyIndex,
        Action<PopupResult> onPlayBattleTapped, List<PossibleReward> possibleEventRewards, bool isOnlineOnly)
    {
        _onPlayBattleTapped = onPlayBattleTapped;
        FpsTracker.GetSingleton().BeginContext("PvP-BPP");
        // The lists below only add widgets. Without this return, a second Show would put the new
        // avatar, enemies and reward next to the old ones.
        ReturnAllTrackedInstancesToPool();
        _avatar.Add().Show(pvpEncounter.opponentProgressionData.avatar, onPressed: _ => ViewCommandExecutor.ShowPlayerProfilePopup(pvpEncounter), isTappable: true);
        _name.Text = PlayerText.Of(pvpEncounter.opponentName);
        _rating.Text = Numbers.Write(pvpEncounter.opponentRating);
        // Places count from zero in the data: position 0 reads as place 1.
        _position.Say("UI/Home_Place", ("PLACE", pvpEncounter.opponentPosition + 1));
        _gain.Say(KalnLocalization.Ui.Pvp_RatingChangeOnVictory, pvpEncounter.ratingGain);
        _loss.Say(KalnLocalization.Ui.Pvp_RatingChangeOnDefeat, pvpEncounter.GetRatingLoss(useReducedRatingLoss: false));
        _balance.Show(playerPower, enemyUnitsAccumulatedPower, difficultyIndex, Menus.Player.UnitProgression);
        // The machine of war, if there is one, follows the heroes as the last card.
        foreach (var enemy in enemyMachineOfWar == null ? enemies : [.. enemies, enemyMachineOfWar]) _enemies.Add().Show(enemy, isAlly: false);
        _noMachine.SceneObject.SetActive(enemyMachineOfWar == null);
        // The note about a missing machine shares the grid with the enemy cards just added, so it
        // has to be moved behind them again.
        _noMachine.Transform.SiblingIndex = _noMachine.Transform.Parent!.ChildCount - 1;
        _heroes.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", maxAmountOfUnitsToBring));
        // Needs both a reward and an active event. Of several rewards just the first is shown.
        var hasEvent = possibleEventRewards.Count > 0 && Menus.Player.HeroReleaseEventProgression.GetActiveLiveEventComponent(out _);
        _eventGroup.SetActive(hasEvent);
        if (hasEvent) _event.Add().Show(possibleEventRewards[0], new());
        _liveEvents.Show(GameMode.PvP, true, RelevantLiveEventsWidget.Context.BattleScreen);
        _tokens.Show();
        _battle.Show(Cost.BattleToken(new PvpTokenWidgetVisuals(), Tokens.CanSpendDefaultAmount));
        // Given as a function, so that the season and the tokens can be read anew instead of being
        // fixed at the time of Show.
        _battle.ShowReady(() => WhyNoBattle() == null);
        _start.Show(isOnlineOnly);
        // A popup that is already open gets its new content without a second opening animation.
        if (IsHidden()) AnimateShow();
    }

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        _onPlayBattleTapped?.Invoke(PopupResult.Dismissed);
    }

    /// <summary>
    /// The counterpart of the Show calls for these two widgets. It comes after the hiding, so that
    /// they do not change while the popup can still be seen.
    /// </summary>
    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _start.Hide();
        _liveEvents.Hide();
    }

    protected override void Build()
    {
        var head = Row(Body, 24);
        _avatar = new(this, Shape.New<RectTransform>("Avatar", "", head).Size(AvatarSize, AvatarSize), AvatarSize, AvatarSize);
        var words = Stack(head, 4).Grow();
        _name = Text("", "title", words);
        var facts = Row(words, 12);
        Text("UI/PvP_Tooltip_RatingPoints_Title", "body", facts).In("muted+30");
        _rating = Text("", "number", facts).In("gold").Explain(KalnLocalization.Tooltips.PvP_RatingPoints);
        _position = Text("", "body", facts).In("muted+30");
        // The way out hangs on the corner.
        Shape.New<RectTransform>("Corner", "", head).Size(70, 10);

        _balance = PowerBalance.Create(Body, it => TooltipManager?.ShowTitleDescription(it, ArrowPosition.Up, KalnLocalization.Tooltips.BattlePreviewPopup_EnemyPower));
        var enemies = Grid(Section("UI/BattlePreviewPopup_Enemies", Body), FaceSize, 20);
        // The enemy cards and the note for a missing machine have the same size, 142 by 168, so
        // that they fit the same grid.
        _enemies = new(this, enemies, FaceSize, FaceSize + 26);
        _noMachine = PowerBalance.CreateNoMachine(enemies, FaceSize, FaceSize + 26);
        var stake = Row(Body, 24);
        stake.Tell(() => TooltipManager?.ShowTitleDescription(stake.SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.PvpBattlePreviewPopup_Info));
        _gain = Text("", "heading", stake).In("green+15");
        _loss = Text("", "heading", stake).In("enemy+35").Grow();
        _heroes = Fact.Create("people", "text", stake, it => TooltipManager?.ShowTitleDescription(it, ArrowPosition.Up, KalnLocalization.Tooltips.BattlePreviewPopup_DeployableHeroes));
        var won = Section("UI/BattlePreviewPopup_Rewards", Body);
        // Keeps the whole section, so that switching it off removes the heading together with the
        // points.
        _eventGroup = won.SceneObject;
        var points = Row(won, 24);
        _event = new(this, Shape.New<RectTransform>("Points", "", points).Size(RewardWidth, RewardHeight), RewardWidth, RewardHeight);
        Text("UI/PvpBattlePreviewPopup_EventPoints", "body", points).In("muted+30").Grow();
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        _tokens = StaminaTokensWidget.Create(Body, Inner, new PvpTokenWidgetVisuals());
        _tokens.Init(Tokens, TooltipManager);
        // The button's own action stays empty, because the online/offline button put on the same
        // Button below handles the tap.
        _battle = CostButton.Create("UI/BattlePreviewPopup_Battle", "button.primary", Body, () => { }).TellWhyNot(WhyNoBattle);
        _battle.Breathe(0.012f);
        _start = OnlineOfflineButton.On(_battle.Get<Button>()!);
        _start.Init(HandleOnStartBattleTapped, FlyoutManager);
    }

    private void HandleOnStartBattleTapped(bool success)
    {
        // The second of two quick taps would take a token.
        if (!success || HasJustOpened) return;
        // Asks again at the tap, because the season or the tokens may have changed since Show.
        // With a reason, the message points to the tokens and the callback is not called.
        if (WhyNoBattle() is { } reason) FlyoutManager.ShowGenericMessage(reason, _tokens.SceneObject);
        else _onPlayBattleTapped?.Invoke(PopupResult.Accepted);
    }

    /// <summary>A season may end while the player still thinks. The battle would cost a token and count for nothing.</summary>
    private string? WhyNoBattle() =>
        Menus.Player.pvpProgression.GetSeasonCycleStep() != PvpSeasonCycleStep.Running ? "UI/BattleEndScreen_Pvp_SeasonOver" : Tokens.CanSpendDefaultAmount() ? null : OutOfTokens;
}
