/*
 * Carries the player's own attack on an enemy line-up through its stages: check, load, start, then
 * complete or abandon. LoadBattle puts an encounter on the slot, takes the token and hands the
 * caller a TempBattleData, whose battle id ties the later calls to that encounter; StartBattle
 * needs that same object, and CompleteBattle finds the id in BattleEnd. The active module's state
 * changes before the server answers, and HandleCompleted adds what the answer brings. A
 * reconciliation note is kept from loading until completion, and AbandonUnfinishedBattles clears
 * encounters that the player left behind.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// The player's own attacks. They are applied at once; the server's answer brings the score and the rewards.
public sealed partial class GuildWarPhaseProgression
{
    private readonly ILootProgression _lootProgression = battleServices.Loot;
    private readonly IResourceProgression _resourceProgression = battleServices.Resources;
    private readonly IBattlePassProgression _battlePassProgression = battleServices.BattlePass;
    private readonly ITrackerProgression _trackerProgression = battleServices.Trackers;
    private readonly IBattleReconciliationProgression _battleReconciliationProgression = battleServices.Reconciliation;
    private readonly IQuestEventHandler _questEventHandler = services.Quests;
    private readonly IQuestEvents _questEvents = services.QuestChanges;
    private readonly IGameServices _account = services.Account;

    /// <summary>
    /// Gives -1 when there is no config, so a caller can tell that apart from a configured 0.
    /// </summary>
    public int GetGuildWarCurrencyPerUnitDefeat() => GetConfig()?.guildWarCurrencyPerUnitDefeat ?? -1;

    /// <summary>
    /// Values the whole line-up as if the attack defeated all who still stand. With five defenders,
    /// two of them fallen, and 10 per unit, both the reward and its maximum are 3 * 10 = 30. Null
    /// means that the slot wasn't found.
    /// </summary>
    public PossibleReward? GetPossibleRewardForBattle(string? warZoneId, int zonePartIndex, int slotIndex)
    {
        if (GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex) is not { } slot) return null;
        int amount = (slot.defendingUnits ?? []).Count(unit => !unit.IsDefeated()) * GetGuildWarCurrencyPerUnitDefeat();
        return new() { Reward = Reward.ForResource(ResourceType.guildWarCurrency, amount), MaxAmount = amount };
    }

    /// <summary>
    /// The first check that fails decides the reason shown, so the order matters: a line-up under
    /// attack is reported with its attacker even when time or tokens are short too.
    /// </summary>
    public ICanStartGuildWarsBattle CanStartGuildWarsBattle(string? warZoneId, int zonePartIndex, int slotIndex)
    {
        if (GetConfig() is not { } config) return new OutOfTimeCannotStartGuildWarsBattle();
        if (GetActiveEncounter(warZoneId, zonePartIndex, slotIndex) is { } encounter) return new ActiveEncounterCannotStartGuildWarsBattle(GetGuildMember(encounter.userId));
        // TotalMinutes keeps fractions: with a deadline of 5 minutes, 4.9 minutes left is too late
        // and exactly 5 is still in time.
        if (GetTimeLeft().TotalMinutes < config.encounterStartDeadlineMinutes) return new OutOfTimeCannotStartGuildWarsBattle();
        if (!IsEnlisted()) return new NotEnlistedCannotStartGuildWarsBattle();
        if (!HasEnoughAttemptsForAttack()) return new NotEnoughTokensCannotStartGuildWarsBattle();
        // Machines of war are left out of the count, so a rested machine can't make up for having
        // no usable unit.
        return GetUsableAndExhaustedUnits(includeMachinesOfWar: false).Usable.Count == 0 ? new AllUnitsExhaustedCannotStartGuildWarsBattle() : new YesCanStartGuildWarsBattle();
    }

    public void LoadBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, List<string> buffAbilityIds, Action<IStartBattleResult, DateTime> onFinish)
    {
        TempBattleData battleData = new();
        // The id must exist before the encounter is made, because ClearActiveEncounter later
        // compares the two.
        battleData.GenerateNewBattleId();
        DateTime now = _timeSource.GetServerTimeUtcAsDateTime();
        // The encounter comes before the payment, so a target that can't be found costs no token.
        // It is stamped with server time, which GetRemainingEncounterTime measures against.
        if (CreateActiveEncounter(warZoneId, zonePartIndex, slotIndex, battleData.BattleId, LoginUserId, now.ToMillisSince1970Long()) is not { } encounter)
        {
            // The front line may have been set up again after the player chose the target.
            Warn($"There is no line-up to attack: {warZoneId}, {zonePartIndex}, {slotIndex}");
            onFinish(new StartBattleErrorResult(battleData, ""), now);
            return;
        }
        DeductToken();
        // The attack is paid for, so it is noted already: the server is told even if the game ends before the battle begins.
        NoteBattle(battleData);
        _gameEventService.LoadGuildWarsLocation(
            guildWarId, warZoneId, zonePartIndex, slotIndex, battleData.BattleId, buffAbilityIds, _featureUnlocker.IsCheatModeEnabled(), error =>
            {
                // The time is read again because the answer comes later than the request.
                // GetRemainingEncounterTime also counts from the present, so the sum is a fixed
                // end: with a lock of 10 minutes and an answer after 2 seconds, 9:58 is added to
                // the later time and the battle still ends 10 minutes after its creation, or with
                // the event if that is sooner.
                DateTime answered = _timeSource.GetServerTimeUtcAsDateTime();
                if (error == null)
                {
                    onFinish(new StartBattleSuccessResult(battleData), answered + GetRemainingEncounterTime(encounter));
                    return;
                }
                // The battle won't begin, so its note must not outlive the failed loading.
                _battleReconciliationProgression.ClearReconciliationData();
                // Only the server knows whether the token was spent.
                _account.SyncGameState();
                onFinish(new StartBattleErrorResult(battleData, error.errorCode ?? ""), answered);
            });
        // Runs without waiting for the answer, so the paid token and the taken slot show at once.
        SaveAndNotify();
    }

    /// <summary>
    /// Expects the TempBattleData that LoadBattle handed out, since its battle id is the one stored
    /// in the slot's encounter. The token was paid while loading and isn't taken again here.
    /// </summary>
    public void StartBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, List<string> lineupUnitIds, TempBattleData battleData, string? machineOfWarUnitId)
    {
        battleData.SetHeroes(lineupUnitIds, _unitProgression);
        battleData.SetMachineOfWar(machineOfWarUnitId, _unitProgression);
        battleData.SetBattleStartTime();
        _battleReconciliationProgression.ClearReconciliationData();
        NoteBattle(battleData);
        // No callback is passed: the local changes below stand without waiting for an answer.
        _gameEventService.StartGuildWarsLocation(
            guildWarId, warZoneId, zonePartIndex, slotIndex, battleData.BattleId, battleData.Units, battleData.MachineOfWar, callback: null);
        // Counted here and not in LoadBattle, so a loading that failed doesn't raise the number.
        AddAttemptNumberOnWarZoneSlot(warZoneId, zonePartIndex, slotIndex);
        // The machine of war is exhausted along with the heroes: heroes a and b with machine m
        // give [a, b, m], and without a machine [a, b].
        ExhaustUnits([.. lineupUnitIds, .. machineOfWarUnitId == null ? [] : (string[])[machineOfWarUnitId]]);
        SaveAndNotify();
    }

    /// <summary>
    /// The live event id is noted as null when no event is active.
    /// </summary>
    private void NoteBattle(TempBattleData battle) => _battleReconciliationProgression.StartBattle(
        battle.BattleId, GameMode.GuildWars, GetActiveLiveEvent(out LiveEventProgressionData? liveEvent, out _) ? liveEvent.liveEventId : null);

    private void ExhaustUnits(List<string> unitIds)
    {
        // Union keeps each id once, so [a, b] joined with [b, c] gives [a, b, c], and exhausting a
        // unit twice does no harm. A list that is still null counts as empty.
        if (ActiveModule is { } module) module.personalState.exhaustedUnits = [.. (module.personalState.exhaustedUnits ?? []).Union(unitIds)];
    }

    /// <summary>
    /// Gives the defenders' models at once for display, while Answer completes when the server has
    /// replied. The defenders are empty when the health couldn't be applied.
    /// </summary>
    public (Task<CompleteGuildWarsBattleGameEventResult> Answer, List<UnitModelWithHealth> Defenders, UnitModelWithHealth? MachineOfWar) CompleteBattle(
        string warZoneId, int zonePartIndex, int slotIndex, string guildWarId, BattleEnd end, Rarity rarityCap, bool isSurrender = false)
    {
        // When End() gives false, nothing is sent or changed, and the caller gets a finished
        // answer that reports failure.
        if (!end.Battle.End()) return (Task.FromResult(new CompleteGuildWarsBattleGameEventResult(false, new(), new(), null)), [], null);
        // Quests count the attack whatever its result, unless the player gave up.
        _questEventHandler.BattleEnded(GameMode.GuildWars, isSurrender ? BattleOutcome.Retreat : BattleOutcome.Win, wasLightningVictory: false, end.Statistics);
        _resourceProgression.ReduceResourceLocally(ResourceType.machinesOfWarAmmo, end.Statistics.GetHumanPlayerAmmoUsed());

        // Read before the health is updated, because a fallen zone may be hidden afterwards.
        WarZoneConfigDto? zoneConfig = GetConfigOfZone(GetWarZone(warZoneId));
        // Null when the slot is unknown or the health list is too short; the uses of result below
        // allow for that.
        GuildWarDefenceResult? result = UpdateEnemyHealth(end.Enemies, warZoneId, zonePartIndex, slotIndex, LoginUserId);
        TaskCompletionSource<CompleteGuildWarsBattleGameEventResult> answer = new();
        // A server error becomes a result marked as failed, not an exception, so whoever awaits
        // Answer must look at the result. The local outcome is captured here for HandleCompleted,
        // which can't work it out again once the zones have moved on.
        _gameEventService.CompleteGuildWarsLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed: 0), guildWarId, warZoneId, zonePartIndex, slotIndex, end.Enemies, rarityCap,
            (response, error) => answer.SetResult(error == null && response != null
                ? HandleCompleted(response, warZoneId, zonePartIndex, slotIndex, end, result)
                : new(false, new(), new(), null)));
        _battleReconciliationProgression.ClearReconciliationData();
        // Passing the battle id keeps the encounter of a newer attack on the same slot in place.
        ClearActiveEncounter(warZoneId, zonePartIndex, slotIndex, end.Battle.BattleId, LoginUserId);

        if (zoneConfig != null)
        {
            // The entries go in the order of events: the battle, then the fallen zone, then the
            // wiped front line. The first two need the zone's picture id, while the wipe-out names
            // no zone and is logged without a config too.
            AddBattleFinishedActivityLogLocally(CreateOwnEntry<BattleFinishedGuildWarActivityLogEntryDto>(), end.Enemies, zoneConfig.visualId, abandoned: false);
            if (result?.IsZoneDefeated == true) AddZoneDestroyedActivityLogLocally(CreateOwnEntry<ZoneDestroyedGuildWarActivityLogEntryDto>(), zoneConfig.visualId);
        }
        if (result?.IsFrontlineWiped == true) AddWipeOutActivityLogLocally(CreateOwnEntry<WipeoutGuildWarActivityLogEntryDto>());
        // Counts the player's own fallen heroes: with five heroes, two of them at 0, the slot's
        // losses grow by 2.
        AddUnitsLotsOnWarZoneSlot(warZoneId, zonePartIndex, slotIndex, end.Heroes.Count(hero => hero.remainingHP == 0));
        SaveAndNotify();
        return (answer.Task, result?.Defenders ?? [], result?.MachineOfWar);
    }

    /// <summary>
    /// Runs when the server has accepted the battle, possibly long after CompleteBattle returned.
    /// Slots are therefore looked up again by their address, not kept from before.
    /// </summary>
    private CompleteGuildWarsBattleGameEventResult HandleCompleted(
        CompleteGuildWarLocationResponseDto response, string warZoneId, int zonePartIndex, int slotIndex, BattleEnd end, GuildWarDefenceResult? result)
    {
        // An answer without scores passes 0, which changes nothing because SetScore keeps the
        // higher value: 340 stays 340.
        SetTeamScore(FrontLineAffiliation.Friendly, response.scores?.totalTeamScore ?? 0);
        SetParticipated(response.participated);
        foreach (var (unitId, xp) in end.Xp) _unitProgression.GrantXpLocally(unitId, xp);

        AttemptDebuffInfo? debuff = null;
        // The debuff is for an attack that felled nothing. It needs both the server's word that
        // the battle counted and a local result, so a null result skips it.
        if (response.participatedBattle && result is { HasAnythingFallen: false })
        {
            List<AttemptDebuffUnitInfo> units = ReduceHpUsingAttemptDebuffAndIncreaseCounter(warZoneId, zonePartIndex, slotIndex, onlyApplyMaxHealth: false);
            // The slot is read after the call above, so attemptDebuff already reflects this
            // attack.
            debuff = new(GetWarZoneSlot(warZoneId, zonePartIndex, slotIndex)?.attemptDebuff ?? 0, GetAttemptDebuffPercentageOfCurrentBattlefieldLevel(), units);
        }
        _battlePassProgression.AddScorePointsForVictory(GameMode.GuildWars);
        if (response.currencyReward is { amount: > 0 } currency)
        {
            _lootProgression.ProcessBattleRewardsLocally(
                GameMode.GuildWars, [Reward.ForResource(ResourceType.guildWarCurrency, currency.amount)], LootSource.LiveEvent, hasLightningVictory: false,
                end.LootMultiplier);
        }
        NotifyStateChange();
        return new(true, new(response.scores), new(response.currencyReward), debuff);
    }

    /// <summary>
    /// Needs just a visible guild war. The server is told first, then the local encounter goes,
    /// provided that it still has this battle id.
    /// </summary>
    public void AbandonBattle(string? warZoneId, int zonePartIndex, int slotIndex, long battleId)
    {
        if (GetGuildWarIdEvenIfItHasntStartedYet() is not { } guildWarId)
        {
            Warn("Trying to abandon game but guild wars event not visible");
            return;
        }
        _gameEventService.AbandonGuildWarsLocation(guildWarId, warZoneId ?? "", zonePartIndex, slotIndex);
        ClearActiveEncounter(warZoneId, zonePartIndex, slotIndex, battleId, LoginUserId);
        SaveAndNotify();
    }

    private void AbandonUnfinishedBattles()
    {
        // Goes through the enemy's revealed zones; without an active module there are none. ToList
        // fixes the selection before AbandonBattle changes any state.
        foreach (WarZoneDto zone in GetTeamData(FrontLineAffiliation.Enemy)?.defendingFrontline.GetAllWarZones().Where(zone => zone.revealed).ToList() ?? [])
        {
            for (int part = 0; part < 2; part++)
            {
                List<WarZoneSlotDto> slots = zone.GetWarZonePart(part)?.warZoneSlots ?? [];
                for (int slot = 0; slot < slots.Count; slot++)
                {
                    // Reads activeEncounter directly instead of through GetActiveEncounter, which
                    // hides those that have run out. The player's expired encounters are thus
                    // abandoned too.
                    if (slots[slot].activeEncounter is { } encounter && encounter.userId == LoginUserId) AbandonBattle(zone.zoneId, part, slot, encounter.battleId);
                }
            }
        }
    }
}
