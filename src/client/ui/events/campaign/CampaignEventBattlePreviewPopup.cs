/*
 * Fills one reusable popup with a battle of a campaign event and hands the player's choices to the
 * actions in its ViewData. Build creates the widgets, Show stores the ViewData in _data and writes
 * its values into them, and ShowButtons sets the look and the costs of the buttons. The handlers
 * made in Build read _data only when they run, so a new Show redirects them without a rebuild.
 * OnFrame watches for new attempts and asks for an update through OnTurn.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and then kept, so Show has to overwrite what the battle before it
    /// left behind.
    /// </summary>
    public IMenu<CampaignEventBattlePreviewPopup> campaignEventPreview => field ??= Create<CampaignEventBattlePreviewPopup>();
}

/// <summary>The preview of a campaign event's battle, with its enemies, rewards and costs. Disabled buttons tell on a tap why they are disabled.</summary>
public sealed class CampaignEventBattlePreviewPopup : ABattlePreviewPopup
{
    /// <summary>The state of the button to fight. When required heroes are missing it looks enabled, and a tap leads to the heroes.</summary>
    public enum PlayButtonState { Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, EnabledMissingRequiredCharacters = 3, DisabledNoCampaignSelected = 4 }

    /// <summary>
    /// Serves both raid buttons, each with a state of its own. Only Enabled lights a button; the
    /// state is also passed to WhyNoRaid for the explanation.
    /// </summary>
    public enum RaidButtonState
    {
        Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, DisabledNotEnoughStars = 3, DisabledNotEnoughRaidTickets = 4, DisabledNoCampaignSelected = 5, DisabledNoLightningVictory = 6,
    }

    /// <param name="Info">The enemies of the battle.</param>
    /// <param name="Rewards">The rewards that can still be won.</param>
    /// <param name="PlayerPower">The power of the heroes in the line-up.</param>
    /// <param name="EligibleUnitAmount">The number of heroes from which the player can choose.</param>
    /// <param name="OnPlayBattleTapped">Called with the tapped object, like all other actions.</param>
    /// <param name="OnTurn">Goes to the previous or next battle.</param>
    public sealed record ViewData(
        CampaignEventBattleData Battle, CampaignBattleInfo Info, List<PossibleReward> Rewards, int PlayerPower, int EligibleUnitAmount, CampaignEventsProgressPointsConfigEntryDto PointsConfig, int TicketsCostToRaid,
        int TicketsCostToLightningRaid, bool HasPreviousBattle, bool HasNextBattle, bool IsOnlineOnly, ICampaignTokenProgression? CampaignTokenProgression, Action<SceneObject> OnPlayBattleTapped,
        Action<SceneObject> OnRaidTapped, Action<SceneObject> OnLightningRaidTapped, Action<int> OnTurn, Action<SceneObject> OnEligibleUnitTapped, Action<SceneObject> OnLockedCampaignBannerTapped,
        PlayButtonState PlayButtonState, RaidButtonState RaidButtonState, RaidButtonState LightningRaidButtonState);

    private const float AbilitySize = 92;

    /// <summary>
    /// Null until the first Show, which is why OnFrame tests it with a pattern that a null does not
    /// match.
    /// </summary>
    private ViewData _data = null!;
    private Localize _title = null!;
    private WidgetList<EnemyWidget> _enemies = null!;
    private Fact _rarity = null!, _lightning = null!, _places = null!, _heroes = null!, _points = null!;
    private CampaignTokens _tokens = null!;

    /// <summary>The abilities of the boss.</summary>
    private SceneObject _bossRow = null!;
    private TextLabel _bossName = null!;
    private WidgetList<AbilityWidget> _abilities = null!;
    private WidgetList<UnitTraitsWidget> _traits = null!;
    private Button _unlockBanner = null!;
    private CostButton _raid = null!, _lightningRaid = null!, _battle = null!;

    public void Show(ViewData data)
    {
        _data = data;
        var (config, state, info) = (data.Battle.Config, data.Battle.State, data.Info);
        // Only the state of the ordinary raid counts for mayRaid; the lightning raid has no say in
        // it.
        ShowBattle(
            state.Stars, data.HasPreviousBattle, data.HasNextBattle, data.PlayerPower, info.EnemyPower, info.DifficultyIndex, data.Rewards, GameMode.CampaignEvent, data.IsOnlineOnly,
            mayRaid: data.RaidButtonState == RaidButtonState.Enabled);
        ShowTitle(config, info.Boss);
        // The boss comes first in the list, whatever the type of the battle. The row with his
        // abilities is stricter and needs the boss type too, so a challenge with a boss lists him
        // but shows no abilities.
        if (info.Boss != null) _enemies.Add().Show(info.Boss, isAlly: false);
        foreach (var enemy in info.Enemies) _enemies.Add().Show(enemy, isAlly: false);
        ShowAllies(_enemies, info.Allies);
        var isBoss = config.CampaignBattleType == CampaignBattleType.boss && info.Boss != null;
        _bossRow.SetActive(isBoss);
        if (isBoss)
        {
            _bossName.Say(KalnLocalization.Units.UnitShortNameTerm(info.Boss!.Id));
            AGuildBossPreviewPopup.ShowAbilities(_abilities, info.Boss!, TooltipManager);
            _traits.Add().Show(info.Boss!);
        }
        // A missing value compares as false, so null and 0 both hide this fact. The fallback to 0
        // in the next line therefore only fills a text that is not seen.
        _lightning.SceneObject.SetActive(config.LightningVictory > 0);
        _lightning.Say(state.LightningVictoryAchieved, () => KalnLocalization.Ui.BattlePreviewPopup_LightningVictory(config.LightningVictory ?? 0));
        _places.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", config.Spawnpoints));
        _heroes.Say(false, "UI/Tracks_HeroesAllowed", ("AMOUNT", data.EligibleUnitAmount));
        _rarity.Say(false, KalnLocalization.Units.ColouredRarityNameTerm(config.Rarity));
        _points.Say(false, text => KalnLocalization.Ui.LinearHeroEvent_EventScore(text, data.PointsConfig.@base));
        _tokens.Show(data.CampaignTokenProgression, (title, text, triesADay) => KalnLocalization.CampaignEvent.CampaignTokens(title, text, triesADay, data.PointsConfig));
        ShowButtons(config.StaminaCost);
        // A Show on a popup that is already open only swaps the contents and does not play the
        // opening again.
        if (IsHidden()) AnimateShow();
    }

    /// <summary>
    /// The boss title needs both the boss type and a boss. A boss battle without one falls through
    /// to the last case and gets the plain title with its id and difficulty.
    /// </summary>
    private void ShowTitle(CampaignEventBattleConfigData config, IUnitModel? boss)
    {
        var id = config.BattleId ?? "";
        if (config.CampaignBattleType == CampaignBattleType.boss && boss != null) KalnLocalization.CampaignEvent.BattlePreviewPopup_BossTitle(_title, boss.VisualId);
        else if (config.CampaignBattleType == CampaignBattleType.challenge) KalnLocalization.CampaignEvent.BattlePreviewPopup_ChallengeTitle(_title, id);
        else KalnLocalization.CampaignEvent.BattlePreviewPopup_Title(_title, id, config.Location.DifficultyMode);
    }

    private void ShowButtons(int staminaCost)
    {
        // The check is a function, so it asks for the player's energy when it is called and not
        // once here. All three buttons share this cost.
        Cost energy = Cost.Energy(staminaCost, () => Menus.Player.staminaProgression.CanSpend(staminaCost));
        // The pattern joins the two states before the event is checked: missing heroes in a live
        // event still give a lit button, while Enabled without a live event gives a dull one. The
        // raid buttons below go by their own state alone.
        var isReady = _data.PlayButtonState is PlayButtonState.Enabled or PlayButtonState.EnabledMissingRequiredCharacters && Menus.Player.CampaignEventProgression.IsLiveEventActive();
        _battle.Look(isReady ? "button.primary" : "button.off");
        _battle.Show(energy);
        ShowRaid(_raid, _data.RaidButtonState, _data.TicketsCostToRaid);
        ShowRaid(_lightningRaid, _data.LightningRaidButtonState, _data.TicketsCostToLightningRaid);
        _unlockBanner.SceneObject.SetActive(_data.PlayButtonState == PlayButtonState.EnabledMissingRequiredCharacters);

        // The number of tickets is a parameter, so the check of each button keeps its own: with
        // costs of 1 and 3 one asks for 1 ticket and the other for 3.
        void ShowRaid(CostButton button, RaidButtonState state, int tickets)
        {
            button.Look(state == RaidButtonState.Enabled ? "button.info" : "button.off");
            button.Show(energy, Cost.Of(ResourceType.raidTicket, tickets, () => Menus.Player.resourceProgression.HasResourceAmount(ResourceType.raidTicket, tickets)));
        }
    }

    protected override void Turn(int by) => _data.OnTurn(by);

    /// <summary>The popup is updated when a new day brings more attempts.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        // A step of 0 asks for an update without moving to another battle. The action has to lead
        // to a Show with another raid state, because as long as both conditions hold it is called
        // again on the next frame.
        if (_data is { RaidButtonState: RaidButtonState.DisabledAlreadyPlayed } && _tokens.HasAttempt) _data.OnTurn(0);
    }

    /// <summary>
    /// Also the handler of the fact with the points, so both places give the same explanation.
    /// </summary>
    protected override void ExplainStars(SceneObject source) =>
        TooltipManager?.ShowCampaignEventBattlePreviewPopup_Info(source, ArrowPosition.Up, _data.PointsConfig, _data.Battle.Config.CampaignBattleType);

    /// <summary>
    /// Runs before the first Show, while _data is still null. Handlers that need it must therefore
    /// be lambdas that read it on the tap; passing one of its actions directly would fail here.
    /// </summary>
    protected override void Build()
    {
        BuildHead();
        // Sits on the name label of the popup's head, so ShowTitle writes the title there.
        _title = Name.SceneObject.Add<Localize>();
        _enemies = BuildLists<EnemyWidget>(FaceSize + 26);
        var boss = Row(Body, 20);
        _bossName = Text("", "heading", boss).In("enemy+45");
        (_bossRow, _abilities, _traits) = (boss.SceneObject, new(this, Row(boss, 14), AbilitySize, AbilitySize), new(this, Stack(boss).Grow()));
        var facts = Grid(Body, 420, 10);
        _rarity = Fact.Create("crown", "gold", facts, it => Explain(it, (title, text) =>
        {
            title.Show(KalnLocalization.Units.ColouredRarityNameTerm(_data.Battle.Config.Rarity));
            KalnLocalization.CampaignEvent.RarityLabelTooltipDescription(text, _data.Battle.Config.Rarity);
        }));
        _lightning = Fact.Create("energy", "gold", facts, it => Explain(
            it, (title, text) => KalnLocalization.CampaignEvent.LightningVictory(title, text, _data.Battle.Config.LightningVictory ?? 0, _data.PointsConfig.lightningVictory)));
        _places = Fact.Create("flag", "text", facts);
        // Can be passed directly, since this explanation needs nothing from _data.
        _places.Explain(KalnLocalization.Tooltips.BattlePreviewPopup_DeployableHeroes);
        _heroes = Fact.Create("people", "text", facts, it => _data.OnEligibleUnitTapped(it));
        _points = Fact.Create("trophy", "gold", facts, ExplainStars);
        _tokens = CampaignTokens.Create(Body, Inner);
        _tokens.Init(TooltipManager);
        BuildLiveEvents();
        _unlockBanner = Act("CampaignEvents/Ce_Banner_UnlockCondition_Label", "button", Body, () => _data.OnLockedCampaignBannerTapped(_unlockBanner.SceneObject), "lock");

        var raids = Row(Body, 16);
        _raid = RaidButton("UI/BattlePreviewPopup_Raid", raids, it => _data.OnRaidTapped(it)).Grow()
            .TellWhyNot(() => ShowCampaignEventBattlePreviewPopupCommand.WhyNoRaid(_data.Battle, _data.RaidButtonState, _data.CampaignTokenProgression));
        // Shares WhyNoRaid with the button above but must pass the lightning state, or it would
        // explain the wrong button.
        _lightningRaid = RaidButton("CampaignEvents/Ce_BPP_LightningRaid", raids, it => _data.OnLightningRaidTapped(it)).Grow()
            .TellWhyNot(() => ShowCampaignEventBattlePreviewPopupCommand.WhyNoRaid(_data.Battle, _data.LightningRaidButtonState, _data.CampaignTokenProgression));
        // The live event is checked anew whenever the reason is asked for, while the look of the
        // button dates from the last Show.
        _battle = OnlineButton("UI/BattlePreviewPopup_Battle", "button.primary", Body, it => _data.OnPlayBattleTapped(it)).Breathe(0.012f)
            .TellWhyNot(() => ShowCampaignEventBattlePreviewPopupCommand.WhyNoBattle(_data.Battle, _data.PlayButtonState, _data.CampaignTokenProgression, Menus.Player.CampaignEventProgression.IsLiveEventActive()));
    }
}
