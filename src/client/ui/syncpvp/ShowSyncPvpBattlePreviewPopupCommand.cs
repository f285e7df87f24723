/*
 * Opens the preview for matches of the live event and carries out what its buttons ask for.
 * Execute gathers the rules, limits, last line-up and end of the event, and hands the popup
 * functions that it calls back with the chosen units. A ranked or unranked start goes through the
 * local function Start, while a redemption match goes through ViewCommandExecutor, which first has
 * a token paid with resources or by a video. Both ways end in the popup that searches for an
 * opponent. The executor also refills the tokens of two other kinds of events.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using static KalnClient.SyncPvpBattlePreviewPopup;

namespace KalnClient;

/// <summary>Lets the player choose the heroes for a match of the live event, and leads to the search for an opponent.</summary>
public sealed class ShowSyncPvpBattlePreviewPopupCommand(MenuSystems menus)
{
    private ISyncPvpProgression Matches => menus.Player.SyncPvpProgression;

    /// <param name="groupId">The name of the group. Only players with the same one can be opponents.</param>
    public void Execute(string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType)
    {
        // Without a visible event, or without the popup, the command does nothing. Past this line
        // the event and its module are there, which the later null-forgiving marks rely on.
        if (!Matches.TryGetVisibleLiveEvent(out var liveEvent, out var module, out _) || menus.SyncPvpBattlePreviewPopup.Get() is not { } popup) return;
        var isFactionWar = Matches.IsFactionWar();
        // A faction war never has machines of war, whatever the module says. Whether the event
        // supports them and whether the player has unlocked them stay apart, because the popup
        // shows a locked tab when only the second is lacking.
        var (rules, supportsMachinesOfWar, hasUnlockedMachinesOfWar) = (module!.ruleset, !isFactionWar && module.supportsMachinesOfWar, menus.Player.FeatureUnlocker.HasUnlockedMachinesOfWar());
        // The amount is the exact size of the line-up. A player without an earlier bid starts at
        // Common.
        var (amount, eligible, rarityBid) = (Matches.GetRequiredUnitAmount(rules), Matches.GetHighestRarityEligible(rules), Matches.GetPreviousRarityBid() ?? UnitRarity.Common);
        // In a faction war the rarity is lowered until a faction has enough heroes, as those of other factions don't count.
        while (isFactionWar && eligible > UnitRarity.Common && GetFactions(eligible, matchType).Count == 0) eligible--;
        // A faction war passes no single units, only factions, and a non-null second function is
        // how the popup tells the two kinds apart. The saved line-up is cut to the amount, as it
        // may be longer than these rules allow: of seven saved heroes only the first five are
        // proposed for a match of five. The popup closes at the end of the event while that is
        // active, and otherwise when the event stops being visible.
        popup.Show(
            isFactionWar ? new(_ => [], rarity => GetFactions(rarity, matchType)) : new(rarity => GetUnits(rarity, supportsMachinesOfWar && hasUnlockedMachinesOfWar)), [.. Matches.GetBattleLineup().Take(amount)], amount, Matches.GetVictoryPointsToWin(), Matches.GetDefaultTurnSeconds(),
            Matches.GetDefaultTimeBankSeconds(), Start, null, matchType, rules, rarityBid, Matches.GetHighestRarityAllowed(), supportsMachinesOfWar,
            isFactionWar, new(
                liveEvent!.HasActiveTimeLeft(menus.Player.TimeSource) ? liveEvent.GetEndTime() : liveEvent.visibleUntil, eligible,
                Matches.GetMachineOfWarBattleLineup() ?? "", Matches.GetEnvironmentAbilitiesConfig()?.EnvironmentAbilities.Keys.Select(id => id.AbilityType).ToList() ?? [], HandleOnAbilityIconClicked,
                (units, machine, rarity) =>
                    menus.viewCommandExecutor.ExecuteOnRedemptionPlayWithResourceTapped(units, machine, groupId, ignoreBattleVersion, matchType, rarity, supportsMachinesOfWar),
                (units, machine, rarity, flyout) =>
                    menus.viewCommandExecutor.ExecuteOnRedemptionPlayWithAdTapped(flyout, units, machine, groupId, ignoreBattleVersion, matchType, rarity, supportsMachinesOfWar)),
            hasUnlockedMachinesOfWar);

        // The popup calls this when the player taps the start button, and stays open unless the
        // result is StartBattle. The checks come before the search is opened, so a refused start
        // changes nothing.
        OnStartBattlePressedResult Start(List<IUnitModel> units, IUnitModel? machineOfWar, UnitRarity rarity)
        {
            if (units.Count < amount) return OnStartBattlePressedResult.NotEnoughUnitsWithMinPowerLevel;
            // Only ranked matches need a battle token. Without a stamina progression the
            // comparison is with null, which counts as having no token.
            if (matchType == SyncPvpMatchType.Ranked && Matches.GetStaminaProgression()?.CanSpendDefaultAmount() != true) return OnStartBattlePressedResult.OutOfBattleTokens;
            menus.viewCommandExecutor.ShowFindSyncPvpEventMatchPopup(units, machineOfWar, groupId, ignoreBattleVersion, matchType, rarity, supportsMachinesOfWar, isFactionWar);
            return OnStartBattlePressedResult.StartBattle;
        }
    }

    /// <summary>The player's units, the strongest first and those that are too weak for the rarity last.</summary>
    private List<SyncPvpUnit> GetUnits(UnitRarity rarity, bool withMachinesOfWar) => [.. Matches.GetAvailableUnits(rarity, unit => withMachinesOfWar || !unit.IsMachineOfWar())
        .OrderBy(unit => unit.IsLocked()).ThenByDescending(unit => unit.GetPower()).Select(unit => new SyncPvpUnit(unit, 0.5f))];

    /// <summary>The factions that can be played at a rarity, in the order of the event.</summary>
    private List<SyncPvpFactionWidget.ViewData> GetFactions(UnitRarity rarity, SyncPvpMatchType matchType)
    {
        // The list keeps the order of the allowed factions and is empty when there are none.
        // Execute relies on that count to lower the rarity.
        List<SyncPvpFactionWidget.ViewData> factions = [];
        foreach (var faction in Matches.GetAllowedFactions() ?? [])
        {
            // Null means that the faction can't be played at this rarity, so it isn't offered at
            // all.
            if (Matches.GetUnitsForFaction(faction.factionId, rarity) is not { } units) continue;
            var summons = Matches.GetFactionSummons(faction.factionId, rarity);
            // Besides the units that fight, the widget gets the ids of the faction's units that
            // the player has yet to unlock. Extra points are null in unranked matches, and the
            // summons are null when the faction has none at this rarity.
            factions.Add(new(
                faction.factionId, faction.nameTerm ?? KalnLocalization.Units.FactionNameTerm(faction.factionId), units, faction.units.FindAll(id => !menus.Player.UnitProgression.HasUnitUnlocked(id)),
                matchType == SyncPvpMatchType.Unranked ? null : Matches.GetExtraPointsForFaction(faction), summons is not { } extra ? null : new(extra.Amount, (title, text) =>
                {
                    title.Show("UI/SyncPvp_BPP_FactionSummons_Tooltip_Title");
                    KalnLocalization.SyncPvp.SyncPvp_BPP_FactionSummons_Tooltip_Decription(text, extra.Unit, extra.Amount, extra.AbilityConfig);
                }), (title, text) =>
                {
                    KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Title(title);
                    KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Description(text, Rarity.Common, Matches.GetExtraPointsForFullyOwnedFaction(), Matches.GetExtraPointsForPartiallyOwnedFaction());
                }));
        }
        return factions;
    }

    private void HandleOnAbilityIconClicked(SceneObject anchor, TriggeredAbilityType ability)
    {
        // If no configured ability has this type, FirstOrDefault gives an empty pair without a
        // value, and the tap shows nothing.
        if (Matches.GetEnvironmentAbilitiesConfig()?.EnvironmentAbilities.FirstOrDefault(it => it.Key.AbilityType == ability).Value is not { } config) return;
        menus.TooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Up, (title, text) =>
        {
            KalnLocalization.Abilities.Name(title, $"{ability}", true, false);
            // The description is made for an ability state at level 1, as these abilities belong
            // to the event and not to a unit with a level of its own.
            KalnLocalization.Abilities.CurrentLevelDescription(text, $"{ability}", new StatefulAbilityConfiguration(new AbilityState(1), config), null, true, false);
        });
    }
}

// Matches of the live event, and their tokens
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Created at the first use and shared by the three methods below. It keeps no state of a
    /// match, so one is enough.
    /// </summary>
    private ShowSyncPvpBattlePreviewPopupCommand MatchPreview => field ??= new(menus);

    /// <summary>
    /// This and the next two methods differ only in the match type, which decides in Start and in
    /// the popup whether a battle token or a redemption token is needed.
    /// </summary>
    public void ShowSyncPvpBattlePreviewPopup(string groupId, bool ignoreBattleVersion) => MatchPreview.Execute(groupId, ignoreBattleVersion, SyncPvpMatchType.Ranked);
    public void ShowUnrankedSyncPvpBattlePreviewPopup(string groupId, bool ignoreBattleVersion) => MatchPreview.Execute(groupId, ignoreBattleVersion, SyncPvpMatchType.Unranked);
    public void ShowRedemptionSyncPvpBattlePreviewPopup(string groupId, bool ignoreBattleVersion) => MatchPreview.Execute(groupId, ignoreBattleVersion, SyncPvpMatchType.Redemption);

    /// <summary>
    /// Pays for a redemption token with resources and then searches for a match. The state of the
    /// token is read twice: an unclaimed one before the payment means that it was paid already, and
    /// one after it means that the payment worked.
    /// </summary>
    public void ExecuteOnRedemptionPlayWithResourceTapped(
        List<IUnitModel> units, IUnitModel? machineOfWar, string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType, UnitRarity rarityBid, bool supportsMachinesOfWar)
    {
        var matches = menus.Player.SyncPvpProgression;
        // After a double tap the token has been paid already.
        if (matches.HasUnclaimedRedemptionToken()) return;
        // The call gives no result that is used here; success shows only in the second check of
        // the token.
        matches.RefillRedemptionTokenWithResources();
        // The menus are refreshed even if the payment failed, and before the search opens.
        menus.Refresh();
        // If the token could not be paid, no match is searched.
        if (matches.HasUnclaimedRedemptionToken()) FindRedemptionMatch(units, machineOfWar, groupId, ignoreBattleVersion, matchType, rarityBid, supportsMachinesOfWar);
    }

    /// <summary>
    /// The payment and the search are handed over as two functions, so that the search can wait for
    /// the video. The transform is where messages about the video appear.
    /// </summary>
    public void ExecuteOnRedemptionPlayWithAdTapped(
        Transform flyoutPosition, List<IUnitModel> units, IUnitModel? machineOfWar, string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType, UnitRarity rarityBid,
        bool supportsMachinesOfWar) => ShowAdForPurchase(
            flyoutPosition, menus.Player.SyncPvpProgression.RefillRedemptionTokenAfterWatchingAd,
            () => FindRedemptionMatch(units, machineOfWar, groupId, ignoreBattleVersion, matchType, rarityBid, supportsMachinesOfWar));

    /// <summary>
    /// Both ways to pay for a redemption match end here, once there is a token.
    /// </summary>
    private void FindRedemptionMatch(
        List<IUnitModel> units, IUnitModel? machineOfWar, string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType, UnitRarity rarityBid, bool supportsMachinesOfWar)
    {
        ShowFindSyncPvpEventMatchPopup(units, machineOfWar, groupId, ignoreBattleVersion, matchType, rarityBid, supportsMachinesOfWar, menus.Player.SyncPvpProgression.IsFactionWar(), null);
        // The preview hides itself only after its start button. The token buttons don't go through
        // that path, so it has to be hidden here.
        menus.SyncPvpBattlePreviewPopup.Try(it => it.AnimateHide());
    }

    // Battle tokens of other events

    public void ExecuteAdRefillLinearHeroEventToken(Transform flyoutPosition, Action onSuccess) =>
        ShowAdForPurchase(flyoutPosition, () => menus.Player.LinearHeroEventProgression.GetBattleTokenProgression().RefillOneTokenAfterWatchingAd(), onSuccess);

    /// <summary>
    /// This and the free refill below share one method. The flag says which button was tapped, not
    /// which refill the event allows.
    /// </summary>
    public void ExecuteAdRefillLegendaryEventToken(LiveEventProgressionData liveEvent, Transform transform, IScreenLifecycleManagedCallback onSuccessfulAdWatched) =>
        RefillLegendaryEventToken(liveEvent, transform, onSuccessfulAdWatched, isFree: false);

    public void ExecuteFreeRefillLegendaryEventToken(LiveEventProgressionData liveEvent, Transform transform, IScreenLifecycleManagedCallback onSuccessfulFreeRefill) =>
        RefillLegendaryEventToken(liveEvent, transform, onSuccessfulFreeRefill, isFree: true);

    /// <summary>
    /// Asks before all tokens are refilled at once. The price on the button is worked out when the
    /// popup opens, but whether the player can afford it is checked at the tap, as the resources
    /// may have changed in between. The button is tied to the event being active.
    /// </summary>
    public void ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(Action onRefillSuccessfulCallback)
    {
        var tokens = menus.Player.LinearHeroEventProgression.GetBattleTokenProgression();
        GenericMessagePopup.ButtonConfig.Cost cost = new() { ResourceType = tokens.GetRefillCurrency(), ResourceAmount = tokens.ResourceCostToRefillAllTokens() };
        Self.ShowGenericMessagePopup(
            KalnLocalization.LinearHeroEvent.LinearHeroEvent_RefillTokens_ConfirmationPopup_Title, KalnLocalization.LinearHeroEvent.LinearHeroEvent_RefillTokens_ConfirmationPopup_Description, null,
            GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.Ui.Button_Cancel, CloseGenericMessagePopup),
            GenericMessagePopup.ButtonConfig.TappableGreenButton(cost, null, () =>
            {
                // Closed first, so that the question is gone in both cases and doesn't stay with
                // the popup about lacking resources.
                CloseGenericMessagePopup();
                if (!tokens.CanAffordTokenRefillWithResource())
                {
                    Self.ShowNotEnoughResourcesPopup(tokens.GetRefillCurrency());
                    // Leaves before the payment, so neither the sound nor the callback follows.
                    return;
                }
                SoundPlayer.Instance?.OnDailyDealRefresh();
                tokens.RefillAllTokensByPayingWithResource();
                // The refresh comes before the callback, so the caller continues with menus that
                // show the new tokens.
                menus.Refresh();
                onRefillSuccessfulCallback?.Invoke();
            }).AsLongAs(() => menus.Player.LinearHeroEventProgression.GetLiveEventState() == LiveEventState.Active, "UI/LinearHeroEvent_RefillTokens_ConfirmationPopup_Over"));
    }

    /// <summary>Refills the tokens of a legendary event, by a video or for free. The event decides which of both is possible.</summary>
    private void RefillLegendaryEventToken(LiveEventProgressionData liveEvent, Transform place, IScreenLifecycleManagedCallback onSuccess, bool isFree)
    {
        var (tokens, id) = (menus.Player.LiveEventsStaminaProgression, liveEvent.liveEventId);
        // Without refresh details for this event the tap has no effect.
        if (tokens.UpdateAndGetCopyOfAdRefreshDetails(id) is not { } details) return;
        // The tapped button has to match the refill that is due. If a video is due and the free
        // button is tapped, the player gets the tooltip of the free token, and the other way
        // round. Only then are the attempts checked, so a wrong button never reports that they are
        // used up.
        if (details.freeAdViewRefresh != isFree)
            menus.TooltipManager?.ShowTitleDescription(place.SceneObject, ArrowPosition.Down, isFree ? KalnLocalization.LegendaryEvent.FreeToken_Tooltip : KalnLocalization.LegendaryEvent.AdToken_Tooltip);
        else if (details.attempts.currentAmount <= 0) menus.FlyoutManager.ShowGenericMessage(KalnLocalization.LegendaryEvent.OutOfAttempts_Flyout, place.SceneObject);
        else if (!isFree) ShowAdForPurchase(place, () => tokens.GrantStaminaThroughAdWatch(id), () => onSuccess.Invoke());
        else
        {
            // A free refill is granted by the same call as one after a video, only without showing
            // a video first.
            tokens.GrantStaminaThroughAdWatch(id);
            onSuccess.Invoke();
        }
    }
}
