/*
 * Fills the preview of one campaign battle and passes the player's taps on to the callbacks given
 * to Show. Build makes the widgets and their tap handlers, which read _data and the callback
 * fields when tapped; Show replaces those fields and then refills the widgets, also while the
 * popup is open. The base class supplies the head, the lists, the rewards and the online buttons.
 * Two taps are handled here: GoTo leaves for a hero's improvement, and TakeStronger changes the
 * line-up. EnemyWidget draws enemies and allies alike.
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
    /// Made at the first read and kept, so the same popup serves one battle after another and Show
    /// has to overwrite what the last one left.
    /// </summary>
    public IMenu<BattlePreviewPopup> battlePreviewPopup => field ??= Create<BattlePreviewPopup>();
}

/// <summary>Shows before a campaign's battle whether the player can win, the enemies, the rewards and the costs. All decisions are left to the caller.</summary>
public sealed class BattlePreviewPopup : ABattlePreviewPopup
{
    /// <param name="allies">Units that fight beside the player's.</param>
    /// <param name="maxAmountOfUnitsToBring">How many heroes can be brought.</param>
    /// <param name="playerPower">The power of the heroes that will fight.</param>
    /// <param name="turnsNeededForLightningVictory">The number of turns for a quick victory; 0 when it brings nothing more.</param>
    /// <param name="battleIndex">The battle's number, from 1.</param>
    /// <param name="eligibleUnitAmount">How many of the player's heroes may fight.</param>
    /// <param name="spawnpointAmount">The number of places on the board.</param>
    /// <param name="lineup">The heroes that will fight.</param>
    /// <param name="strongerAtHome">A hero that stays at home although it is stronger than another that will fight.</param>
    public sealed record BattlePreviewPopupData(
        List<IUnitModel> enemies, List<IUnitModel> allies, List<PossibleReward> rewards, int maxAmountOfUnitsToBring, int playerPower, int enemyUnitsAccumulatedPower,
        int difficultyIndex, int energyCostToStartBattle, int turnsNeededForLightningVictory, bool hasPreviouslyAchievedLightningVictory, string campaignId, int battleIndex,
        int stars, bool isRaidEnabled, int ticketsCostToRaid, int energyCostToRaid, bool hasPreviousBattle, bool hasNextBattle, CampaignType campaignType, int eligibleUnitAmount,
        bool isOnlineOnly, int spawnpointAmount, string[] lineup, (string Hero, string Other)? strongerAtHome);

    /// <summary>
    /// Kept for handlers that run after Show: the tooltip of the quick victory and TakeStronger.
    /// </summary>
    private BattlePreviewPopupData _data = null!;
    private Action<bool>? _onPlayBattleTapped;
    private Action? _onRaidTapped, _onBackButtonTapped, _onCloseButtonTapped, _onPreviousBattleTapped, _onNextBattleTapped;
    private Action<SceneObject>? _onEligibleUnitTapped;

    private Image _elite = null!;
    private WidgetList<EnemyWidget> _enemies = null!;
    private Fact _lightning = null!, _heroes = null!;
    private CampaignTokens _tokens = null!;
    private CostButton _raid = null!, _battle = null!;
    private TextLabel _place = null!, _idea = null!, _starsHint = null!, _raidHint = null!, _strongerAtHome = null!;
    private SceneObject _atHome = null!;
    private WidgetList<HeroStepWidget> _steps = null!;
    private SceneObject _stepsGroup = null!;

    public void Show(
        BattlePreviewPopupData data, Action<bool>? onPlayBattleTapped, Action? onRaidTapped, Action? onBackButtonTapped, Action? onCloseButtonTapped, Action? onPreviousBattleTapped,
        Action? onNextBattleTapped, ICampaignTokenProgression? campaignTokenProgression, Action<SceneObject>? onEligibleUnitTapped)
    {
        (_data, _onPlayBattleTapped, _onRaidTapped, _onBackButtonTapped, _onCloseButtonTapped) = (data, onPlayBattleTapped, onRaidTapped, onBackButtonTapped, onCloseButtonTapped);
        (_onPreviousBattleTapped, _onNextBattleTapped, _onEligibleUnitTapped) = (onPreviousBattleTapped, onNextBattleTapped, onEligibleUnitTapped);
        // Has to come before the Add calls below: it returns the tracked widgets to the pool, and
        // enemies or steps added earlier would go with them.
        ShowBattle(
            data.stars, data.hasPreviousBattle, data.hasNextBattle, data.playerPower, data.enemyUnitsAccumulatedPower, data.difficultyIndex, data.rewards, data.campaignType.ToGameMode(),
            data.isOnlineOnly, mayRaid: data.isRaidEnabled);
        var (name, idea) = (KalnLocalization.Ui.BattleNameTerm(data.campaignId, data.battleIndex), KalnLocalization.Ui.BattleIdeaTerm(data.campaignId, data.battleIndex));
        var isNamed = KalnLocalization.HasTranslation(name);
        if (isNamed) Name.Say(name);
        // The title built from campaign and number goes to the small line if the battle has a name
        // of its own; otherwise it takes the place of the name, and the small line is hidden.
        var place = isNamed ? _place : Name;
        _place.SceneObject.SetActive(isNamed);
        _idea.SceneObject.SetActive(KalnLocalization.HasTranslation(idea));
        if (_idea.SceneObject.ActiveSelf) _idea.Say(idea);
        place.Say(KalnLocalization.Ui.BattlePreviewPopup_Title, data.campaignId, data.campaignType, data.battleIndex);
        // WithoutStars is -1 and would pass the upper bound, so it is ruled out by itself. Zero
        // stars do show the hint.
        _starsHint.SceneObject.SetActive(data.stars is not WithoutStars and < CampaignProgression.MAX_STARS);
        _elite.SceneObject.SetActive(data.campaignType.IsElite());
        foreach (var enemy in data.enemies) _enemies.Add().Show(enemy, isAlly: false);
        // Allies follow the enemies in the same list, if their feature toggle is on.
        ShowAllies(_enemies, data.allies);

        _lightning.SceneObject.SetActive(data.turnsNeededForLightningVictory > 0);
        _lightning.Say(data.hasPreviouslyAchievedLightningVictory, () => KalnLocalization.Ui.BattlePreviewPopup_LightningVictory(data.turnsNeededForLightningVictory));
        _heroes.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", data.maxAmountOfUnitsToBring));
        _atHome.SetActive(data.strongerAtHome != null);
        // The pattern does not match null, so the old text stays in the row that was just hidden.
        if (data.strongerAtHome is var (hero, other))
            _strongerAtHome.Say("UI/BattlePreviewPopup_StrongerAtHome", ("HERO", KalnLocalization.Units.UnitShortNameTerm(hero)), ("OTHER", KalnLocalization.Units.UnitShortNameTerm(other)));
        _tokens.Show(campaignTokenProgression);
        // These styles repeat the ones that the buttons get in Build and RaidButton; change them
        // together.
        _tokens.Guard(_battle, "button.primary");
        _tokens.Guard(_raid, "button.info");

        var (energy, tickets) = (Menus.Player.staminaProgression, Menus.Player.resourceProgression);
        // The check is handed over as a function, so it can be asked again after energy has come
        // back or been spent.
        _battle.Show(Cost.Energy(data.energyCostToStartBattle, () => energy.CanSpend(data.energyCostToStartBattle)));
        _raid.SceneObject.SetActive(data.isRaidEnabled);
        _raid.Show(
            Cost.Energy(data.energyCostToRaid, () => energy.CanSpend(data.energyCostToRaid)),
            Cost.Of(ResourceType.raidTicket, data.ticketsCostToRaid, () => tickets.HasResourceAmount(ResourceType.raidTicket, data.ticketsCostToRaid)));
        // For a battle that counts stars but cannot be raided yet, once raids are unlocked. With 2
        // stars and no raid it shows; with WithoutStars it does not.
        _raidHint.SceneObject.SetActive(!data.isRaidEnabled && data.stars is not WithoutStars && Menus.Player.FeatureUnlocker.HasUnlockedRaids());
        // Shows, before a battle that may be lost, how a hero can be improved at once. Heroes that stay at home are left out, as they don't help.
        var step = data.difficultyIndex == 0 ? null : HeroStep.Find(Menus.Player, [], 1, data.lineup).Find(it => it.IsReady && (it.Kind == HeroStepKind.Unlock || data.lineup.Contains(it.UnitId)));
        // No step is sought at difficulty 0. Otherwise it is the first ready one, for a hero of
        // the line-up or of the kind Unlock, whose hero need not be in it.
        _stepsGroup.SetActive(step != null);
        if (step != null) _steps.Add().Show(step, GoTo);
        // Turning to a neighbouring battle can call Show while the popup is open; then the content
        // changes without a new entrance.
        if (IsHidden()) AnimateShow();
    }

    private void GoTo(HeroStep step)
    {
        // Hidden at once, not animated, because another page is opened in the same call.
        ImmediatelyHide();
        Menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        // The popup may lie over other popups, and all have to be closed.
        Menus.BackButtonManager.TryToCloseAllPopupsByPressingBackButtonForAll();
        ViewCommandExecutor.ToHeroCollectionTab(step.UnitId);
        // OpenStep is told the kind but no hero; the hero is named in the call before, so the
        // order matters.
        Menus.heroDetails.Get()!.OpenStep(step.Kind);
    }

    /// <summary>Replaces the weaker hero. The line-up is kept for the next battles, too, as if the player had changed it on the board.</summary>
    private void TakeStronger()
    {
        if (_data.strongerAtHome is not var (hero, other)) return;
        // The key joins campaign and number of places, so battles of a campaign with equally many
        // places share a line-up. The hero takes the other's position: with D for B, [A, B, C]
        // becomes [A, D, C]. The array in _data is not changed.
        Menus.Player.UnitProgression.SetBattleLineupLocally($"{_data.campaignId}_{_data.spawnpointAmount}", [.. _data.lineup.Select(it => it == other ? hero : it)]);
        // _data still holds the old line-up and power; the popup shows the change when Show gets
        // new data.
        Reopen?.Invoke();
    }

    /// <param name="success">Whether the server can be reached.</param>
    public void HandleOnStartBattleTapped(bool success)
    {
        // Without a connection the tap does nothing here, and the popup stays as it is.
        if (success) _onPlayBattleTapped?.Invoke(true);
    }

    /// <inheritdoc cref="HandleOnStartBattleTapped"/>
    public void HandleOnRaidTapped(bool success)
    {
        if (success) _onRaidTapped?.Invoke();
    }

    public override void HandleOnBackButtonPressed()
    {
        // The popup's own handling runs first, the caller's callback after it.
        base.HandleOnBackButtonPressed();
        _onBackButtonTapped?.Invoke();
    }

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        _onCloseButtonTapped?.Invoke();
    }

    /// <summary>
    /// A missing callback makes the tap do nothing. The popup does not change battles itself; the
    /// caller has to call Show with the neighbour's data.
    /// </summary>
    protected override void Turn(int by) => (by < 0 ? _onPreviousBattleTapped : _onNextBattleTapped)?.Invoke();

    protected override void Build()
    {
        // Has to be first: the lines below hang their texts and signs on Stars, which it creates.
        BuildHead();
        _place = Text("", "caption.center", Stars.Transform.Parent!);
        // The column holds Name at 0 and Stars at 1; the new text would be last, at 2. Moved to 1,
        // it stands between them.
        _place.Transform.SiblingIndex = 1;
        _elite = Sign("devil", "enemy+20", Stars, 44);
        // Puts the sign before the stars. The base class colours the stars by reference, so their
        // shifted positions do not matter.
        _elite.Transform.SiblingIndex = 0;
        _starsHint = Text("UI/BattlePreviewPopup_Info_Description", "caption.center", Stars.Transform.Parent!);
        // The extra 26 is the strip below the face into which EnemyWidget hangs the level plate;
        // both numbers belong together.
        _enemies = BuildLists<EnemyWidget>(FaceSize + 26);

        var below = BuildHalves();
        var known = Stack(below, 16);
        _idea = Text("", "body", known);
        var facts = Row(known, 16);
        // Reads _data at the tap, so that the tooltip tells the turns of the battle shown now, not
        // of the first one.
        _lightning = Fact.Create("energy", "gold", facts, it => Explain(
            it, (title, text) => KalnLocalization.Tooltips.LightningVictory(title, text, _data.turnsNeededForLightningVictory)));
        _heroes = Fact.Create("people", "text", facts, it => _onEligibleUnitTapped?.Invoke(it));
        var atHome = Row(known, 16);
        (_atHome, atHome.ChildAlignment) = (atHome.SceneObject, Align.MiddleLeft);
        _strongerAtHome = Text("", "body", atHome).In("gold").Grow();
        Act("UI/BattlePreviewPopup_StrongerAtHome_Take", "button.green", atHome, TakeStronger);
        _tokens = CampaignTokens.Create(Body, Inner);
        _tokens.Init(TooltipManager!);
        BuildLiveEvents();

        _raidHint = Text("UI/BattlePreviewPopup_RaidHint", "caption", known);
        var steps = Stack(below, 10);
        _stepsGroup = steps.SceneObject;
        _steps = new(this, steps);
        var buttons = Row(Body, 16);
        _raid = RaidButton("UI/BattlePreviewPopup_Raid", buttons, _ => HandleOnRaidTapped(true), width: 330);
        // The literal true is right because OnlineButton runs this action only after its check has
        // reported ready. The raid button goes the same way, and through OnceRead besides.
        _battle = OnlineButton("UI/BattlePreviewPopup_Battle", "button.primary", buttons, _ => HandleOnStartBattleTapped(true)).Grow().Breathe(0.012f);
    }
}

/// <summary>An enemy with its level.</summary>
public sealed class EnemyWidget : PoolableWidget
{
    private Image _face = null!, _frame = null!, _crown = null!;
    private TextLabel _level = null!;
    /// <summary>
    /// Kept for the tap handler, which is attached in Build and has to find the unit shown last.
    /// </summary>
    private IUnitModel _unit = null!;

    /// <summary>
    /// Widgets come from a pool, so picture, frame, crown and level are all set anew, whatever the
    /// unit before had.
    /// </summary>
    public void Show(IUnitModel unit, bool isAlly)
    {
        (_unit, _face.Sprite) = (unit, RewardWidget.PictureOf(unit.Id));
        // Leaders have the same frame as on the board, also when they lack the trait for bosses.
        var isBoss = unit.GetProperties().Traits?.Contains(UnitTrait.Boss) == true || Art.UnitArt.Look(unit.Id).IsBoss;
        // The boss comes first: an allied boss gets the highlighted frame, not the one for the
        // player's side.
        _frame.Style(isBoss ? "frame.highlight" : isAlly ? "frame.own" : "frame.enemy");
        _crown.SceneObject.SetActive(isBoss);
        _level.Text = $"{unit.GetLevel()}";
    }

    protected override void Build()
    {
        _face = Shape.New<Image>("Face", "", this).Stretch(0, 26, 0, 0);
        // Frame, crown and plate are children of the face and are placed relative to it; the frame
        // reaches 4 beyond each edge.
        _frame = Shape.New<Image>("Frame", "frame.enemy", _face).Stretch(-4, -4, -4, -4);
        _crown = Sign("crown", "gold", _face, Align.UpperLeft, -8, 12, 52);
        _level = Text("", "number.center", Panel("plate", _face, Align.LowerCenter, 0, -26, 68, 60), Align.MiddleCenter, 0, 0, 60, 42, Align.MiddleCenter);
        this.Tell(() => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(SceneObject, _unit, null));
    }
}
