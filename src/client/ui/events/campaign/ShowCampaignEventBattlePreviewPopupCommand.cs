/*
 * Opens the preview of a campaign event's battle and handles what the player taps there. Execute
 * works out the line-up, the battle's info and the button states once, then hands them to the
 * preview with callbacks that lead to Play, to Raid or to a neighbouring battle through Execute
 * again. The callbacks keep the button states from the moment of showing, but ask the event anew
 * about stamina, attempts and whether it still runs. Before a battle or raid starts, Describe
 * captures the progress so far for the caller. CreateSourceData then supplies the battle with its
 * data and with functions to reach the previous, next and updated battle.
 */
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.CampaignEventBattlePreviewPopup;
using BeforeBattleData = KalnClient.ShowCampaignEventCampaignViewCommand.BeforeBattleData;

namespace KalnClient;

/// <summary>Shows the preview of a campaign event's battle. From there the player goes into the battle, to a raid, or to what is missing for it.</summary>
/// <param name="chooseWayBack">Chooses where the player returns to, for a battle that does not lead back to the event.</param>
public sealed class ShowCampaignEventBattlePreviewPopupCommand(MenuSystems menus, Action? chooseWayBack = null)
{
    /// <summary>
    /// Shared by WhyNoRaid and WhyNoBattle, so both buttons give the same reason when no campaign
    /// is chosen.
    /// </summary>
    private const string NotStarted = "CampaignEvents/Ce_Screen_CampaignNotStarted_Flyout";

    /// <summary>
    /// Read through menus at each use and not stored, so callbacks that run later don't hold on to
    /// an earlier progression object.
    /// </summary>
    private UserProgression Player => menus.Player;
    private ICampaignEventProgression Event => menus.Player.CampaignEventProgression;

    /// <param name="saveBeforeBattleData">Called with the present state when a battle or a raid begins.</param>
    /// <param name="eventCampaignId">The campaign; null for the chosen one.</param>
    public void Execute(
        CampaignEventBattleData? battle, Action<BeforeBattleData> saveBeforeBattleData, Action onRaidingFinished, IUpgradeModel? upgrade, CraftableUpgradeIngredientPath? path, string? eventCampaignId)
    {
        // Nothing is shown when the event is no longer visible or the battle is unknown. The info
        // fetched here without a line-up is needed first, because its MaxAmountOfUnitsToBring
        // limits the line-up chosen below.
        if (!Event.IsLiveEventVisible() || battle == null || Event.GetBattleInfo(battle.Config.Location, eventCampaignId, null) is not { } info) return;
        var location = battle.Config.Location;
        // The difficulty is that for the heroes in the line-up, not for the best heroes that the player has.
        var available = Event.GetCappedUnitsAllowedInBattle(battle.Config, eventCampaignId);
        // Chosen from the capped heroes, so the power shown further down is the sum of capped
        // values for the heroes in this line-up only.
        var lineup = LineupHelper.GetCampaignEventLineup(
            Event.GetCampaignId(location.DifficultyMode, eventCampaignId), available, Event.GetBattleRestrictions(location, eventCampaignId)!, Player.UnitProgression, info.MaxAmountOfUnitsToBring);
        // Asks again, now with the line-up. If that gives nothing, the info from the first call
        // stays, so the preview always has one.
        info = Event.GetBattleInfo(location, eventCampaignId, [.. lineup]) ?? info;
        // Computed once per showing and captured by the callbacks below, so the preview's look and
        // the reaction to a tap rest on the same states.
        var (play, raid, lightningRaid) = GetButtonStates(battle, eventCampaignId);
        // Moving to a neighbour runs Execute again with the node index changed by the given step,
        // so 4 and -1 give node 3, and everything is computed afresh. If Find returns null,
        // Execute returns early and shows nothing new.
        menus.campaignEventPreview.Get()!.Show(new(
            battle, info, Event.PossibleRewardsLeftForLocation(location, eventCampaignId), available.FindAll(unit => lineup.Contains(unit.Id)).Sum(unit => unit.GetPower()),
            Event.GetCampaignEligibleUnitAmount(location.DifficultyMode, eventCampaignId), Event.GetPointsConfig(battle).WithBonus(Event.GetPointsBonusAmount()),
            Event.GetRaidingTicketCost(false), Event.GetRaidingTicketCost(true), Event.HasPreviousBattle(location), Event.HasNextBattle(location, eventCampaignId), Event.IsBattleOnlineOnly(location),
            Event.GetCampaignTokenProgression(location), anchor => Play(battle, play, anchor, saveBeforeBattleData, eventCampaignId), anchor => Raid(raid, anchor, isLightningRaid: false),
            anchor => Raid(lightningRaid, anchor, isLightningRaid: true),
            by => Execute(Find(location with { NodeIndex = location.NodeIndex + by }, eventCampaignId), saveBeforeBattleData, onRaidingFinished, upgrade, path, eventCampaignId),
            anchor =>
            {
                // The event may end while the preview is open, so visibility is checked again at
                // the tap.
                if (Event.IsLiveEventVisible()) menus.TooltipManager?.ShowCharacterRestrictionForCampaignEvent(anchor, Event, Player.UnitProgression, eventCampaignId!, location.DifficultyMode, location);
            },
            anchor =>
            {
                if (Event.IsLiveEventVisible()) TellWhoIsNeeded(anchor, eventCampaignId);
            }, play, raid, lightningRaid));

        void Raid(RaidButtonState state, SceneObject anchor, bool isLightningRaid)
        {
            // Stamina comes before the other reasons: a player who lacks both stamina and stars
            // gets the stamina offer, not the message about stars. Only a missing campaign choice
            // takes precedence, since buying stamina would not help there.
            if (state != RaidButtonState.DisabledNoCampaignSelected && !Event.HasStaminaToPlayBattle(location, null)) menus.viewCommandExecutor.ShowStaminaProductPopup();
            else if (WhyNoRaid(battle, state, Event.GetCampaignTokenProgression(location)) is { } reason) Tell(anchor, reason);
            else
            {
                // Has to precede the raid, which may change the stars, medal and rewards that are
                // recorded here.
                saveBeforeBattleData(Describe(battle, wasRaiding: true));
                menus.viewCommandExecutor.RaidCampaignEventLocation(battle, onRaidingFinished, isLightningRaid, upgrade, path);
            }
        }
    }

    /// <summary>The states of the buttons. When several things prevent a battle, the first one is told.</summary>
    private (PlayButtonState Play, RaidButtonState Raid, RaidButtonState LightningRaid) GetButtonStates(CampaignEventBattleData battle, string? eventCampaignId)
    {
        var location = battle.Config.Location;
        // The order decides which obstacle is told: no campaign chosen, then not reached, then no
        // attempts left. A battle without a token progression yields null, which is not false, so
        // it does not count as played out. Missing stars block only the raid.
        var (play, raid) =
            !Event.HasSelectedCampaign() ? (PlayButtonState.DisabledNoCampaignSelected, RaidButtonState.DisabledNoCampaignSelected)
            : !battle.State.IsUnlocked ? (PlayButtonState.DisabledNotReached, RaidButtonState.DisabledNotReached)
            : Event.GetCampaignTokenProgression(location)?.CanSpendDefaultAmount() == false ? (PlayButtonState.DisabledAlreadyPlayed, RaidButtonState.DisabledAlreadyPlayed)
            : (PlayButtonState.Enabled, Event.IsRaidingUnlocked(location, eventCampaignId) ? RaidButtonState.Enabled : RaidButtonState.DisabledNotEnoughStars);
        // Replaces whichever play state was chosen above, so that the tap leads to the offer for
        // the missing heroes; the raid states stay as they are. A campaign without required units
        // passes the check, because null is not false.
        if (location.DifficultyMode == CampaignEventDifficultyMode.Extremis && !HasRequiredUnits(Event, Player.UnitProgression, eventCampaignId)) play = PlayButtonState.EnabledMissingRequiredCharacters;
        // Only an enabled state can turn into a lack of tickets, so an earlier obstacle is kept.
        // With a raid unlocked but neither a lightning victory nor tickets, the raid reports
        // missing tickets and the lightning raid reports the missing lightning victory.
        return (play, WithTickets(raid, false), WithTickets(raid == RaidButtonState.Enabled && !battle.State.LightningVictoryAchieved ? RaidButtonState.DisabledNoLightningVictory : raid, true));

        RaidButtonState WithTickets(RaidButtonState state, bool isLightningRaid) =>
            state == RaidButtonState.Enabled && !Event.HasTicketsToRaidBattle(location, isLightningRaid) ? RaidButtonState.DisabledNotEnoughRaidTickets : state;
    }

    /// <summary>Whether the player has all heroes that the campaign's extremis road requires.</summary>
    public static bool HasRequiredUnits(ICampaignEventProgression campaignEvent, IUnitProgression units, string? eventCampaignId) =>
        campaignEvent.GetCampaignRestrictions(CampaignEventDifficultyMode.Extremis, eventCampaignId)?.RequiredUnits?.TrueForAll(units.HasUnitUnlocked) != false;

    /// <summary>
    /// Gives the term to show, or null when the raid may go ahead. The last arm takes every state
    /// not listed, so a new state needs its own arm or it will be told as a missing lightning
    /// victory. Without attempts data the day counts as not the last.
    /// </summary>
    internal static string? WhyNoRaid(CampaignEventBattleData battle, RaidButtonState state, ICampaignTokenProgression? attempts) => state switch
    {
        RaidButtonState.Enabled => null, RaidButtonState.DisabledNoCampaignSelected => NotStarted, RaidButtonState.DisabledNotReached => NotReached(battle),
        RaidButtonState.DisabledAlreadyPlayed => ShowCampaignBattlePreviewPopupCommand.WhyNoAttempt(attempts?.IsLastDay(forRaids: true) == true), RaidButtonState.DisabledNotEnoughStars => "UI/MoW_Event_BPP_Flyout_NotEnoughStars",
        RaidButtonState.DisabledNotEnoughRaidTickets => "UI/MoW_Event_BPP_Flyout_NotEnoughRaidTickets", _ => "CampaignEvents/Ce_Locked_NoLightningVictory_Flyout",
    };

    /// <summary>
    /// Null means that no reason stands in the way. That includes EnabledMissingRequiredCharacters,
    /// which Play has to deal with before it asks here.
    /// </summary>
    internal static string? WhyNoBattle(CampaignEventBattleData battle, PlayButtonState state, ICampaignTokenProgression? attempts, bool isActive) =>
        state == PlayButtonState.DisabledNoCampaignSelected ? NotStarted
        // After the event a battle would cost energy and bring nothing.
        : !isActive ? Pieces.TermOf(KalnLocalization.LegendaryEvent.EventIsOver)
        : state == PlayButtonState.DisabledAlreadyPlayed ? ShowCampaignBattlePreviewPopupCommand.WhyNoAttempt(attempts?.IsLastDay(forRaids: false) == true)
        : state == PlayButtonState.DisabledNotReached ? NotReached(battle) : null;

    /// <summary>
    /// Goes through the obstacles in order and starts the battle only when none applies. Stamina is
    /// offered only while the event is active; once it has ended, the tap falls through to
    /// WhyNoBattle, which says that the event is over, so that nobody buys stamina for nothing.
    /// </summary>
    private void Play(CampaignEventBattleData battle, PlayButtonState state, SceneObject anchor, Action<BeforeBattleData> saveBeforeBattleData, string? eventCampaignId)
    {
        if (state == PlayButtonState.DisabledNotReached && menus.Settings.IsCheatModeEnabled()) menus.FlyoutManager.ShowCheatOverrideMessage(() => OnCheatForwardToLevelTapped(battle));
        else if (state == PlayButtonState.EnabledMissingRequiredCharacters) OfferRequiredUnits(anchor, eventCampaignId);
        else if (state != PlayButtonState.DisabledNoCampaignSelected && Event.IsLiveEventActive() && !Event.HasStaminaToPlayBattle(battle.Config.Location, null))
            menus.viewCommandExecutor.ShowStaminaProductPopup();
        else if (WhyNoBattle(battle, state, Event.GetCampaignTokenProgression(battle.Config.Location), Event.IsLiveEventActive()) is { } reason) Tell(anchor, reason);
        else if (CreateSourceData(battle) is { } source)
        {
            // The progress is recorded before the match can change it, and the way back is chosen
            // last, after the match has been started.
            saveBeforeBattleData(Describe(battle, wasRaiding: false));
            menus.campaignEventPreview.Get()!.ImmediatelyHide();
            menus.Battles!.StartCampaignEventMatch(source);
            chooseWayBack?.Invoke();
        }
    }

    /// <summary>
    /// Marks progress up to this battle by cheat. The preview is hidden first, since its captured
    /// states no longer hold afterwards, and the refresh comes last so that the menus show the new
    /// progress.
    /// </summary>
    private void OnCheatForwardToLevelTapped(CampaignEventBattleData battle)
    {
        menus.campaignEventPreview.Get()!.ImmediatelyHide();
        Event.CheatSetCompletedBattleIndex(battle.Config.Location);
        menus.Refresh();
    }

    private void OfferRequiredUnits(SceneObject anchor, string? eventCampaignId)
    {
        // The preview gives way to the offer's popup. Without a visible offer it stays open,
        // because the message naming the needed heroes is attached to an anchor in it; without
        // required units nothing happens.
        if (GetVisibleUnlockOffer(menus) is { } offer)
        {
            menus.campaignEventPreview.Get()!.ImmediatelyHide();
            menus.viewCommandExecutor.ShowSingleOfferInterstitialPopup(offer, () => { });
        }
        else if (GetRequiredUnits(eventCampaignId) is { } required) menus.FlyoutManager.ShowGenericMessage(text => KalnLocalization.CampaignEvent.WhoIsNeeded(text, required), anchor);
    }

    /// <summary>The offer that unlocks the chosen campaign; null when it is not shown now.</summary>
    public static OfferConfigId? GetVisibleUnlockOffer(MenuSystems menus) =>
        menus.Player.CampaignEventProgression.GetUnlockOfferProduct() is { } offer && menus.Player.ViewsConfig.GetProductViewsConfig().IsProductVisibleInDisplayLocation(
            offer, offer.GetPurchaseState(menus.Player.TimeSource.GetServerTimeUtcAsDateTime()), null, "HomePopup") ? offer.offerConfigId : null;

    /// <summary>
    /// Challenge battles have their own text; other battle types share the general one.
    /// </summary>
    private static string NotReached(CampaignEventBattleData battle) =>
        battle.Config.CampaignBattleType == CampaignBattleType.challenge ? "CampaignEvents/Ce_Locked_ChallengeBattle_Flyout" : "UI/MoW_Event_BPP_Flyout_NotReached";

    private void Tell(SceneObject anchor, string term) => menus.FlyoutManager.ShowGenericMessage(term, anchor);

    /// <summary>
    /// Null when the campaign has no restrictions or they name no required units, so callers must
    /// check before they show anything.
    /// </summary>
    private List<string>? GetRequiredUnits(string? eventCampaignId) => Event.GetCampaignRestrictions(CampaignEventDifficultyMode.Extremis, eventCampaignId)?.RequiredUnits;

    private void TellWhoIsNeeded(SceneObject anchor, string? eventCampaignId)
    {
        if (GetRequiredUnits(eventCampaignId) is { } required)
            menus.TooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) => KalnLocalization.CampaignEvent.UnlockCondition(title, text, required));
    }

    /// <summary>
    /// Captures stars, medal, unlockable battles and reward progress as they are now, so it must be
    /// called before the battle or raid begins. The flag tells the receiver which of the two
    /// followed.
    /// </summary>
    internal BeforeBattleData Describe(CampaignEventBattleData battle, bool wasRaiding) => new(
        battle.Config, battle.State.Stars, battle.State.Medal, battle.State.LightningVictoryAchieved,
        Event.GetUnlockableBattles(battle.Config.BattleId ?? "", battle.Config.Location.DifficultyMode, null), Event.GetTieredRewardsProgress(),
        Event.IsExtremisUnlocked(null), wasRaiding);

    /// <summary>Null when the event has ended meanwhile.</summary>
    private CampaignEventBattleData? Find(CampaignEventBattleLocation location, string? eventCampaignId) => Event.IsLiveEventVisible() ? Event.GetBattle(location, eventCampaignId) : null;

    /// <summary>The data for the battle. Its functions answer with the state at the time of their call.</summary>
    private CampaignEventSourceData? CreateSourceData(CampaignEventBattleData? battle)
    {
        // Lets the functions below pass on the result of Find directly: a missing neighbour or an
        // ended event comes out as null.
        if (battle == null) return null;
        var (config, location) = (battle.Config, battle.Config.Location);
        // Units, enemies, restrictions and points are fetched now, while the neighbours are looked
        // up only when their function is called. Building them at once would recurse from battle
        // to battle. The updated data comes from finding the same location again, not from the
        // battle captured here. Without a token progression, the functions for attempts and for
        // the last day answer false.
        return new(
            Event.GetCampaignId(location.DifficultyMode, null), battle, Event.GetCappedUnitsAllowedInBattle(config, null), Event.GetBorrowableUnits(config, null), Event.GetEnemies(config),
            Event.GetBoss(config), Event.GetBattleRestrictions(location, null)!, () => CreateSourceData(Find(location.GetPrev(), null))!,
            () => CreateSourceData(Find(location.GetNext(), null))!, () => CreateSourceData(Find(location, null))!, Event.GetPointsConfig(battle),
            () => Event.HasStaminaToPlayBattle(location, null), () => Event.GetCampaignTokenProgression(location)?.CanSpendDefaultAmount() == true,
            () => Event.GetCampaignTokenProgression(location)?.IsLastDay(forRaids: false) == true, Event.IsLiveEventActive,
            Event.GetPassOfferId() is { } pass ? ((ViewsConfig)menus.Player.ViewsConfig).ProductViewsConfig.GetProductNameKey(pass.GetStringValue()!, "campaignEventOffers") : null, Event.TieredRewardTheme() ?? "");
    }
}
