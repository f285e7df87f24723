/*
 * Carries the player's own battles and bombs from the token check to the damage report. A battle
 * needs LoadBattle, StartBattle and CompleteLocation in this order: the first stores it in
 * _runningBattle, the second reads it and the third clears it, so their server calls name the same
 * guild, set and round id. Battles and bombs meet in ApplyOwnDamage, which changes the shared
 * state of the current set without waiting for the server. The cheat methods reuse the bomb's
 * report to beat boss after boss until a chosen one is reached.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The battle that the player is fighting. The guild may reach the next tier before it ends.</summary>
public readonly record struct BattleMetaDataDto(EncounterIndex EncounterIndex, string GameRoundId, string CurrentGuildId, GuildBossSetId SetId, Rarity? TierRarity);

public sealed partial class GuildBossProgression
{
    /// <summary>The battle from loading to its end; null at other times.</summary>
    private BattleMetaDataDto? _runningBattle;
    /// <summary>
    /// Turns true with any answer to a load request, an error included. LoadBattle resets it before
    /// sending the next one.
    /// </summary>
    private bool _wasLastLoadedBattleAcknowledgedByServer;

    /// <summary>
    /// Missing tokens take precedence: a player who has none and is offline gets NoTokens.
    /// </summary>
    public CanStartBattle CanStartBattle() =>
        !_battleTokens.CanSpendDefaultAmount() ? KalnMeta.CanStartBattle.NoTokens : _gameEventService.IsOnline() ? KalnMeta.CanStartBattle.Yes : KalnMeta.CanStartBattle.Offline;
    public CanDealBombDamage CanDealBombDamage() =>
        !_bombTokens.CanSpendDefaultAmount() ? KalnMeta.CanDealBombDamage.CooldownNotOver
        : _gameEventService.IsOnline() ? KalnMeta.CanDealBombDamage.Yes : KalnMeta.CanDealBombDamage.Offline;

    public bool LoadBattleIsOnlineOnly() => _onlineFeatureDecider.IsLoadBattleCallOnlineOnly(GameMode.GuildBoss);
    public bool WasLastLoadedBattleAcknowledgedByServer() => _wasLastLoadedBattleAcknowledgedByServer;

    /// <summary>
    /// Spends the token and stores the battle before the server is asked. If loading is online
    /// only, onFinish waits for the answer. Otherwise it is told of success at once, and the answer
    /// merely sets the acknowledged flag.
    /// </summary>
    public void LoadBattle(EncounterIndex encounterIndex, Action<IStartBattleResult>? onFinish)
    {
        bool isOnlineOnly = LoadBattleIsOnlineOnly();
        TempBattleData battleData = new();
        // The id is made before the checks because the error result carries the battle data too.
        battleData.GenerateNewBattleId();
        // Require returns true when its condition does not hold, so the chain stops at the first
        // broken condition and nothing has been spent yet.
        if (_contract.Require(GetCurrentGuildBossSet() != null, "Unable to load guild boss battle, no boss data available")
            || _contract.Require(_battleTokens.CanSpendDefaultAmount(), "Unable to load guild boss battle, no battle tokens left"))
        {
            onFinish?.Invoke(new StartBattleErrorResult(battleData, ""));
            return;
        }
        // No return depends on this check, unlike the two above: the leftover battle is replaced
        // below.
        _contract.Check(
            _runningBattle == null, "Loading battle, but there's data for an existing battle!", StackDict.New("battleRound", _runningBattle?.GameRoundId));
        // These values stay fixed until the end of the battle, so its damage is booked for the set
        // that was loaded. The rarity may be null, in which case AddHeroReleaseEventLoot adds
        // nothing.
        BattleMetaDataDto battle = new(
            encounterIndex, _gameRoundGenerator.GenerateId(), _delegate.GetCurrentGuildId() ?? "", GetCurrentGuildBossSet()!.setId, GetCurrentTier()?.GetRarity());
        // Has to be stored before the request, because the callback compares against it and the
        // answer may come at once.
        _runningBattle = battle;
        _battleTokens.SpendDefaultAmount();
        _battleReconciliationProgression.StartBattle(battleData.BattleId, GameMode.GuildBoss, null);
        // Reset before the request as well, or it could overwrite an answer that has already come.
        _wasLastLoadedBattleAcknowledgedByServer = false;
        _gameEventService.LoadGuildBossLocation(
            battle.CurrentGuildId, battle.SetId, encounterIndex.GetIntValue(), battle.GameRoundId, battleData.BattleId, isOnlineOnly, (_, error) =>
            {
                _wasLastLoadedBattleAcknowledgedByServer = true;
                // An answer for a battle that has ended or been replaced is ignored. The record
                // compares by value, and its generated round id tells two loads of the same
                // encounter apart.
                if (_runningBattle != battle || !isOnlineOnly) return;
                if (error != null)
                {
                    // The battle was entered for reconciliation before the request, so a refused
                    // load has to take that entry back.
                    _battleReconciliationProgression.ClearReconciliationData();
                    // Only the server knows whether the token was spent.
                    _services.Account.SyncGameState();
                }
                onFinish?.Invoke(error == null ? new StartBattleSuccessResult(battleData) : new StartBattleErrorResult(battleData, ""));
            });
        if (!isOnlineOnly) onFinish?.Invoke(new StartBattleSuccessResult(battleData));
    }

    /// <summary>
    /// The server is told the encounter stored by LoadBattle. The encounterIndex passed in here
    /// only finds the boss whose faction decides where the lineup is saved.
    /// </summary>
    public void StartBattle(List<string> lineupUnitIds, int lineupIndex, TempBattleData battleData, EncounterIndex encounterIndex, string? machineOfWarUnitId)
    {
        if (_runningBattle is not { } battle)
        {
            _contract.Require(
                false, "Starting battle, but there's no data for an existing battle, i.e. no loading happened!", StackDict.New("battleId", battleData.BattleId));
            return;
        }
        List<HeroDetailDto> heroes = lineupUnitIds.ConvertAll(Describe);
        battleData.LineupIndex = lineupIndex;
        battleData.SetHeroes(lineupUnitIds, _unitProgression);
        battleData.SetMachineOfWar(machineOfWarUnitId, _unitProgression);
        battleData.SetBattleStartTime();
        _tracking.StartBattle(nameof(GameMode.GuildBoss));
        _gameEventService.StartGuildBossLocation(
            battle.CurrentGuildId, battle.SetId, battle.EncounterIndex.GetIntValue(), battle.GameRoundId, battleData.BattleId, heroes,
            machineOfWarUnitId == null ? null : Describe(machineOfWarUnitId));
        // The start has been reported by now, so without a configuration only the saving of the
        // lineup is skipped.
        if (GetGuildBossBattleConfiguration(encounterIndex) is not { } configuration) return;
        // The key depends on the faction of the boss, so bosses of one faction share a saved
        // lineup.
        string lineupKey = UnitsDto.CreateGuildBossLineupKeyByFaction(GetFactionId(configuration.BossUnitId) ?? "");
        // A new list is saved, so later changes to the caller's list do not reach the stored
        // lineup.
        _unitProgression.SetBattleLineupLocally(lineupKey, [.. lineupUnitIds]);
        if (machineOfWarUnitId != null) _unitProgression.SetBattleMachineOfWarLineupLocally(lineupKey, machineOfWarUnitId);

        HeroDetailDto Describe(string unitId) => new(unitId, _unitProgression.GetUnit(unitId).GetPower());
    }

    /// <summary>
    /// Books the rewards locally, reports them to the server in one call and then applies the
    /// damage to the set. Without a loaded battle it grants nothing and returns an empty result.
    /// </summary>
    public LootResult CompleteLocation(
        BattleEnd end, int damageDealt, int remainingBossHp, BattleOutcome battleOutcome, int roundsPlayed, int amountOfRoundsRemaining, bool wereMaxRoundsReached)
    {
        if (_runningBattle is not { } battle)
        {
            _contract.Require(false, "Finishing battle, but there's no data for an existing battle!");
            return LootResult.Empty();
        }
        // Calculated once for both the local reward and the report, so the two start from the same
        // number.
        int amount = CalculateRewardAmountForCompleteLocation(damageDealt);
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(
            GameMode.GuildBoss, [Reward.ForResource(BattleResource, amount)], LootSource.BossDamage, hasLightningVictory: false, end.LootMultiplier);
        int damageBracket = GetHighestDamageBracket(damageDealt, remainingBossHp);
        // Adds to the result in place, so it must come before TakeReport, which is given that
        // result.
        AddHeroReleaseEventLoot(result, damageBracket, battle.TierRarity);
        // Using up all rounds earns the same points as a win. Any other end earns none here.
        if (battleOutcome == BattleOutcome.Win || wereMaxRoundsReached) _battlePassProgression.AddScorePointsForVictory(GameMode.GuildBoss);
        foreach (var (unitId, xp) in end.Xp) _unitProgression.GrantXpLocally(unitId, xp);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        _questEventHandler.BattleEnded(GameMode.GuildBoss, battleOutcome, false, end.Statistics);
        // The flag follows the health that the boss has left, not battleOutcome.
        _tracking.EndBattle(nameof(GameMode.GuildBoss), remainingBossHp < 1);
        _resourceProgression.ReduceResourceLocally(ResourceType.machinesOfWarAmmo, end.Statistics.GetHumanPlayerAmmoUsed());
        _gameEventService.CompleteGuildBossLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed: 0, result, end.LootMultiplier) with { BattleDuration = 0 }, battle.CurrentGuildId, battle.SetId,
            battle.EncounterIndex.GetIntValue(), battle.GameRoundId, damageDealt, wereMaxRoundsReached, roundsPlayed, amountOfRoundsRemaining, amount, [], damageBracket);
        _battleReconciliationProgression.ClearReconciliationData();
        // Uses the set fixed at loading. If the guild has moved on, no encounter matches, and only
        // the player's last activity is updated.
        ApplyOwnDamage(damageDealt, GuildBossDamageType.Battle, battle.SetId, battle.EncounterIndex);
        // From here on, a second call for the same battle is turned away by the check at the top.
        _runningBattle = null;
        return result;
    }

    private int CalculateRewardAmountForCompleteLocation(int bossDamageDealt)
    {
        // Computes a + c * damage^b, rounded up. With a = 10, b = 0.5 and c = 2, a damage of 400
        // gives 10 + 2 * 20 = 50, and 401 gives 51.
        if (_globalValues.guildBossGoldFormulaVariables is { } formula) return (int)Math.Ceiling(formula.a + formula.c * Math.Pow(bossDamageDealt, formula.b));
        _logger.Log(LogLevel.Info, LogTopic.Guild, "No guildBossGoldFormulaVariables available");
        return 0;
    }

    private void AddHeroReleaseEventLoot(LootResult lootResult, int damageBracket, Rarity? tierRarity)
    {
        // TryGetScorePoints gives null for an empty list, so the first and last entries used below
        // exist. They are passed as minimum and maximum, which relies on rising points.
        if (tierRarity is not { } rarity || TryGetScorePoints(rarity, out _) is not { } points) return;
        lootResult.Rewards.Add(_heroReleaseEventProgression.AddScorePoints(
            points.ClampedElementAt(damageBracket), GameMode.GuildBoss, maxScorePoints: points[^1], minScorePoints: points[0], powerScorePoints: 0, rarity));
    }

    public (int Min, int Max)? GetMinMaxBombDamage()
    {
        if (_contract.Require(_guildBossGameModeDto != null, "State is null") || _contract.Require(GetCurrentGuildBossSet() != null, "current set is null")) return null;
        CurrentGuildBossSetDto current = GetCurrentGuildBossSet()!;
        return (current.minBombDamage, current.maxBombDamage);
    }

    /// <summary>
    /// Returns 0 without spending a token if a check fails, for instance when the guild has moved
    /// on to another set than the one shown to the player.
    /// </summary>
    public int DealBombDamage(SetIndex setIndex, EncounterIndex encounterIndex)
    {
        CurrentGuildBossSetDto? current = GetCurrentGuildBossSet();
        if (_contract.Require(current != null, "No state data") || _contract.Require(_guildBossConfig != null, "No guild boss config")
            || _contract.Require(_bombTokens.CanSpendDefaultAmount(), "Not enough bomb tokens left")
            || _contract.Require(current!.set == setIndex, "Current set is not matching setIndex")) return 0;
        // The order matters: the seed is renewed first, so the damage is the first number drawn
        // after it. Another draw in between would separate the damage from the seed that is sent
        // with it.
        int seed = _random.Renew(), damage = _random.Next(current.minBombDamage, current.maxBombDamage);
        _bombTokens.SpendDefaultAmount();
        // Comes before ClaimQuestChanges below, so that quest progress from this bomb can go out
        // with the same report.
        _questEventHandler.GuildBombUsed();
        ApplyOwnDamage(damage, GuildBossDamageType.Bomb, current.setId, encounterIndex);
        _gameEventService.UseGuildBossBomb(
            damage, seed, _delegate.GetCurrentGuildId() ?? "", current.setId, encounterIndex, _questEvents.ClaimQuestChanges(), null);
        return damage;
    }

    /// <summary>
    /// Reports a bomb of any size without checking or spending tokens. The seed only fills the
    /// call, as the damage is given.
    /// </summary>
    public void CheatDealDamage(int damageAmount, EncounterIndex encounterIndex)
    {
        if (GetCurrentGuildBossSet() is not { } current) return;
        int seed = _random.Renew();
        ApplyOwnDamage(damageAmount, GuildBossDamageType.Bomb, current.setId, encounterIndex);
        _gameEventService.UseGuildBossBomb(damageAmount, seed, _delegate.GetCurrentGuildId() ?? "", current.setId, encounterIndex, _questEvents.ClaimQuestChanges(), null);
    }

    public void CheatForwardToIndex(TierIndex tierIndex, SetIndex setIndex)
    {
        if (GetCurrentGuildBossSet() is not { } current) return;
        // Tuples compare from the left. From tier 2, set 3, a target of tier 2, set 1 is smaller
        // and means the next round, while tier 3, set 0 stays in the present one.
        var (now, target) = ((current.tier.GetIntValue(), current.set.GetIntValue()), (tierIndex.GetIntValue(), setIndex.GetIntValue()));
        // A boss that was beaten already comes again in the next round.
        _forwardTo = (current.loopIndex + (target.CompareTo(now) < 0 ? 1 : 0), target.Item1, target.Item2);
        GoForward();
    }

    /// <summary>Goes one step further whenever the server tells of the next boss.</summary>
    private void GoForward()
    {
        if (_forwardTo is not { } target || GetCurrentGuildBossSet() is not { } current) return;
        // Passing the target ends the run as well as reaching it, because other members may beat
        // the target boss in the meantime.
        if ((current.loopIndex, current.tier.GetIntValue(), current.set.GetIntValue()).CompareTo(target) >= 0) _forwardTo = null;
        else if (GetCurrentBossEncounter() is { RemainingHP: > 0 } boss) CheatDealDamage(boss.RemainingHP, boss.Index);
    }

    /// <summary>Counts the player's own damage at once. The server reports it only later, and only to others.</summary>
    private void ApplyOwnDamage(int damage, GuildBossDamageType type, GuildBossSetId setId, EncounterIndex encounterIndex)
    {
        // completedOn has to be filled, since Summarize would otherwise take the entry for an
        // attack that is still going on.
        GuildBossBattleContributionDto contribution = new()
        {
            userId = _playerEventService.GetLoginUserId(), damageDealt = damage, damageType = type, completedOn = TimeManager.ServerTimeUtc().ToMillisSince1970(),
        };
        // This comes first, because pages that hear of the damage ask whether the player has been active.
        UpdateLastGuildBossActivity();
        // The contribution is listed before the health broadcast goes out, so whoever reacts to
        // the new health already finds it.
        AddPlayerContribution(contribution, setId, encounterIndex);
        SubtractBossHealthLocally(damage, setId, encounterIndex);
    }

    // Who may fight

    public List<string> GetDeployableUnits(EncounterIndex encounterIndex)
    {
        // Without a configuration no faction is barred.
        List<string> disallowed = GetGuildBossBattleConfiguration(encounterIndex)?.DisallowedFactions ?? [];
        return [.. _unitProgression.GetUnlockedUnitsAndMachines().Where(unit => !disallowed.Contains(unit.GetProperties().FactionId ?? "")).Select(unit => unit.Id)];
    }

    /// <summary>
    /// Builds the whole list at each call, so a check of many units is cheaper with one list from
    /// GetDeployableUnits.
    /// </summary>
    public bool IsDeployableUnit(EncounterIndex encounterIndex, string unitId) => GetDeployableUnits(encounterIndex).Contains(unitId);

    public string? GetBossFactionId() => GetCurrentBossEncounter() is { } boss ? GetFactionId(boss.BossUnitId) : null;

    private string? GetFactionId(string unitId) => _unitProgression.GetUnitOfAnyKind(unitId, true).GetProperties().FactionId;
}
