/*
 * Leads from choosing heroes to the start of a synchronous match. The first command fills a
 * preview popup with single heroes or whole factions and, on start, packs the chosen rules into
 * overrides for an unranked search. The second command builds one request, subscribes to the
 * network's events and repeats the request whenever the connection returns. A created match, an
 * error or the player's cancel ends these subscriptions and hides the search popup. The event data
 * and the match type stay in fields until the network answers.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers choose the heroes for a match outside any event.</summary>
/// <param name="getUnits">Returns the heroes that can be chosen at a rarity.</param>
public sealed class ShowFakeSyncPvpBattlePreviewPopupCommand(
    IMenu<SyncPvpBattlePreviewPopup> popup, ISyncPvpProgression syncPvpProgression, IUnitProgression unitProgression, IViewCommandExecutor viewCommandExecutor,
    Func<UnitRarity, List<IUnitModel>> getUnits, Func<UnitRarity, List<IUnitModel>> getMachineOfWarUnits)
{
    private const UnitRarity MaxRarity = UnitRarity.Epic;
    private const int PointsOfFaction = 4, PointsOfWholeFaction = 2, PointsOfPartOfFaction = 1;

    public void Execute(string groupId, bool ignoreBattleVersion, SyncPvpRuleSet ruleset, int turnSeconds, int turnBankSeconds, bool isFactionWar, string mapId)
    {
        var amount = syncPvpProgression.GetRequiredUnitAmount(ruleset);
        // The saved lineup is cut to the required amount, and the machine of war is added as the
        // last entry: with 7 saved heroes and an amount of 5, the popup gets 6 entries. A faction
        // war offers no single heroes and no machines of war.
        popup.Get()!.Show(
            isFactionWar ? new(_ => [], rarity => GetFactions(rarity, amount)) : new(GetUnits),
            [.. (syncPvpProgression.GetBattleLineup() ?? []).Take(amount), syncPvpProgression.GetMachineOfWarBattleLineup() ?? ""], amount, syncPvpProgression.GetVictoryPointsToWin(), turnSeconds,
            turnBankSeconds, Start, null, SyncPvpMatchType.Unranked, ruleset, syncPvpProgression.GetPreviousRarityBid() ?? UnitRarity.Common, MaxRarity, supportsMachinesOfWar: !isFactionWar, isFactionWar);

        SyncPvpBattlePreviewPopup.OnStartBattlePressedResult Start(List<IUnitModel> units, IUnitModel? machineOfWar, UnitRarity rarityBid)
        {
            // Refuses a short lineup before any search begins: with an amount of 5, four heroes
            // are too few.
            if (units.Count < amount) return SyncPvpBattlePreviewPopup.OnStartBattlePressedResult.NotEnoughUnitsWithMinPowerLevel;
            // Overrides that are not null make the search command skip the live event and use the
            // sandbox category, so that a match needs no event.
            FindSyncPvpMatchOverrides overrides = new()
            {
                OverwrittenFactionWar = isFactionWar, OverwrittenRuleSet = ruleset, OverwrittenTurnTime = turnSeconds, OverwrittenBankTime = turnBankSeconds, OverwrittenMapId = mapId,
                OverwrittenMatchToken = groupId,
            };
            viewCommandExecutor.ShowFindSyncPvpEventMatchPopup(units, machineOfWar, groupId, ignoreBattleVersion, SyncPvpMatchType.Unranked, rarityBid, !isFactionWar, isFactionWar, overrides);
            return SyncPvpBattlePreviewPopup.OnStartBattlePressedResult.StartBattle;
        }
    }

    /// <summary>The heroes of a rarity, the strongest first.</summary>
    private List<SyncPvpBattlePreviewPopup.SyncPvpUnit> GetUnits(UnitRarity rarity) =>
        [.. getUnits(rarity).Concat(getMachineOfWarUnits(rarity)).OrderByDescending(unit => unit.GetPower()).Select(unit => new SyncPvpBattlePreviewPopup.SyncPvpUnit(unit, 0.5f))];

    /// <summary>The factions that have playable heroes. From a large faction only as many fight as there are places.</summary>
    private List<SyncPvpFactionWidget.ViewData> GetFactions(UnitRarity rarity, int amount) =>
    [
        .. getUnits(rarity).Where(unit => unitProgression.IsUnitReleasable(unit.Id)).GroupBy(unit => unit.GetProperties().FactionId ?? "").Select(faction =>
        {
            // Keeps the order of getUnits, which is not sorted by power here. With an amount of 5,
            // a faction of 8 gives its first five and a faction of 3 gives all three. Only the
            // heroes taken are checked for being locked.
            List<IUnitModel> units = [.. faction.Take(amount)];
            return new SyncPvpFactionWidget.ViewData(
                faction.Key, KalnLocalization.Units.FactionNameTerm(faction.Key), units, [.. units.Select(unit => unit.Id).Where(id => !unitProgression.HasUnitUnlocked(id))], PointsOfFaction, null, (title, text) =>
                {
                    KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Title(title);
                    KalnLocalization.SyncPvp.SyncPvP_SelectFaction_Tooltip_Description(text, Rarity.Common, PointsOfWholeFaction, PointsOfPartOfFaction);
                });
        }),
    ];
}

/// <summary>Searches for an opponent until one is found, the player cancels or the service refuses.</summary>
public sealed class ShowFindSyncPvpEventMatchPopupCommand(
    ISynchronousNetwork synchronousNetwork, ISyncPvpProgression syncPvpProgression, IUnitProgression? unitProgression, IPlayerProgression playerProgression,
    IViewCommandExecutor viewCommandExecutor, ActiveBuildSettings activeBuildSettings, KalnUniverse universe, IMenu<SyncPvpFindMatchPopup> popup)
{
    /// <summary>
    /// Null for a search with overrides and after Cleanup. It gives the popup its end time and is
    /// passed on to the started match.
    /// </summary>
    private LiveEventProgressionData? _liveEventProgressionData;
    private SyncPvpMatchType _matchType;
    private SyncPvpRuleSet _ruleSet;
    /// <summary>
    /// Set by Execute before SearchAgain can be called, as SearchAgain invokes it without a check.
    /// </summary>
    private Action _search = null!;

    public void Execute(
        List<IUnitModel> units, IUnitModel? machineOfWar, string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType, UnitRarity rarityBid, bool supportsMachinesOfWar,
        bool isFactionWar, FindSyncPvpMatchOverrides? overrides = null)
    {
        // A second call replaces the earlier search. Without this, its handlers would be
        // subscribed twice and answer each event twice.
        RemoveCallbacks();
        string token;
        if (overrides == null)
        {
            // Without overrides, a visible live event is required. If there is none, the method
            // ends here, with no popup and no subscriptions.
            if (!syncPvpProgression.TryGetVisibleLiveEvent(out var liveEvent, out var module, out _)) return;
            (_liveEventProgressionData, _ruleSet, token) = (liveEvent!, module!.ruleset, liveEvent!.liveEventId.ToString());
        }
        else (_liveEventProgressionData, _ruleSet, token) = (null!, overrides.OverwrittenRuleSet, overrides.OverwrittenMatchToken ?? "");
        _matchType = matchType;
        // Subscribed before the request is sent, so that even an immediate answer is handled.
        synchronousNetwork.OnCreateGameReceived += OnCreateGameReceived;
        synchronousNetwork.OnPlayGameErrorReceived += OnPlayGameErrorReceived;
        var version = activeBuildSettings.GetBattleVersion(ignoreBattleVersion);
        var versions = Globals.Get()?.gameServices?.ContentVersions;
        // Without overrides, the override values stay null and the match counts as a tournament
        // game. The ammo is 0 when no user progression is available.
        PlayGameConfig config = new()
        {
            battleVersion = version, configVersion = versions?.GameConfig, multiConfigVersion = versions?.MultiConfig,
            category = overrides == null ? GameCategory.Tournament : GameCategory.Sandbox, matchToken = token + groupId, matchType = matchType, rarityBid = rarityBid,
            overrideRuleset = overrides?.OverwrittenRuleSet, overrideTurnTime = overrides?.OverwrittenTurnTime, overrideTimeBank = overrides?.OverwrittenBankTime,
            overrideFactionWar = overrides?.OverwrittenFactionWar, overrideMapId = overrides?.OverwrittenMapId,
            ammo = Globals.Get()?.userProgression?.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo) ?? 0,
        };
        (string Name, string Value)[] told = Globals.Get()?.settings.CheatMode != true ? [] : [("BattleHash", Start(version)), ("Config", Start(config.multiConfigVersion)), ("MatchToken", token + groupId)];
        // The last argument is a line of match details, filled only in cheat mode. Empty values
        // are left out of it.
        popup.Get()!.Show(
            units, matchType, _ruleSet, HandleOnCancelTapped, supportsMachinesOfWar, isFactionWar, machineOfWar, _liveEventProgressionData?.GetEndTime(),
            string.Join("  ", told.Where(it => it.Value != "").Select(it => $"{it.Name}: {it.Value}")));
        // A new list, so that the shuffle for a draft changes neither the caller's heroes nor the
        // lineup, which is saved before it in the chosen order.
        var ids = units.ConvertAll(unit => unit.Id);
        // The search may end without a match, and the player wants the same heroes again.
        unitProgression?.SetBattleLineupLocally(UnitsDto.SYNC_PVP_LINEUP_KEY, [.. ids]);
        if (machineOfWar != null) unitProgression?.SetBattleMachineOfWarLineupLocally(UnitsDto.SYNC_PVP_LINEUP_KEY, machineOfWar.Id);
        // In a draft the heroes come in a random order.
        if (_ruleSet == SyncPvpRuleSet.Draft) new Random(Seeds.Next()).Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(ids));
        // Captures the ids and the config once, so that each repeated search sends the same heroes
        // in the same order, even in a draft.
        _search = () => synchronousNetwork.PlayGame(playerProgression.GetName() ?? "", playerProgression.GetSelectedAvatar(), ids, machineOfWar?.Id, config);
        synchronousNetwork.OnConnectionChanged += SearchAgain;
        // Begins at once when connected. Otherwise the popup is only marked as offline, and the
        // first search waits for OnConnectionChanged.
        SearchAgain(synchronousNetwork.IsConnected());

        // Shortens to six characters: "abcdefgh" becomes "abcdef", a shorter text stays whole and
        // null becomes empty.
        static string Start(string? text) => text is { Length: > 6 } ? text[..6] : text ?? "";
    }

    public void HandleOnCancelTapped()
    {
        // Unsubscribes before cancelling, so that an answer that still arrives opens neither a
        // match nor an error message.
        RemoveCallbacks();
        synchronousNetwork.CancelGame();
        popup.Try(it => it.AnimateHide());
    }

    public void Cleanup() => _liveEventProgressionData = null;

    /// <summary>
    /// May be called at any time, as removing a handler that is not subscribed does nothing.
    /// </summary>
    public void RemoveCallbacks()
    {
        synchronousNetwork.OnCreateGameReceived -= OnCreateGameReceived;
        synchronousNetwork.OnPlayGameErrorReceived -= OnPlayGameErrorReceived;
        synchronousNetwork.OnConnectionChanged -= SearchAgain;
    }

    /// <summary>After a lost connection the service has forgotten the player, so that the search begins again.</summary>
    private void SearchAgain(bool isConnected)
    {
        popup.Try(it => it.IsOffline = !isConnected);
        if (isConnected) _search();
    }

    private void OnCreateGameReceived(SyncMatchDefinition match)
    {
        RemoveCallbacks();
        popup.Try(it => it.AnimateHide());
        // A match that was found may still be unplayable here, so it is checked against this
        // device's board and progression before the battle starts.
        if (!SyncPvpBattle.CanBePlayed(match, universe.GetBoard(match.mapId), syncPvpProgression))
        {
            // Surrenders at once, so that the other player need not wait.
            synchronousNetwork.Surrender(SurrenderType.Disconnect);
            TellThatNothingBegins();
        }
        else viewCommandExecutor.StartSyncPvpEventMatch(match.ToSyncPvpConfiguration(_matchType, unitProgression!), _liveEventProgressionData);
        // Comes last because starting the match still reads the event data that this clears.
        Cleanup();
    }

    /// <summary>
    /// The error's text is not shown; the player gets the same general message as for a match that
    /// can't be played.
    /// </summary>
    private void OnPlayGameErrorReceived(string error)
    {
        RemoveCallbacks();
        popup.Try(it => it.AnimateHide());
        TellThatNothingBegins();
        Cleanup();
    }

    private void TellThatNothingBegins() => viewCommandExecutor.ShowMessagePopup(HudTexts.Get(KalnLocalization.SyncPvp.SyncPvp_Error_FailedToStartGame), null, showCancel: false);
}
