/*
 * Looks up, starts, finishes and raids the battles of the event and keeps their progress. Methods
 * that take a node or battle index read it as a map node in version 2 and as a list position
 * otherwise. During a run GetBattleProgress hands out the run's own level, which victories and
 * health updates then change in place; without a run it builds a temporary one. StartBattle comes
 * before CompleteBattle, which works out loot against the old stars before it stores the new ones.
 * The cheats at the end change the same state directly.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public sealed partial class MachinesOfWarEventProgression
{
    /// <summary>
    /// In the list form the index is the position in the tier. On a map the node is read first and
    /// its battleId then picks the battle, so node 4 may well belong to the second battle of the
    /// list. A node without a battle gives null.
    /// </summary>
    public LinearBattleLevelConfigurationDto? GetBattleConfig(int tierIndex, int nodeOrBattleIndex)
    {
        List<LinearBattleLevelConfigurationDto> battles = GetAllBattleConfigs(tierIndex);
        if (!IsV2()) return battles.ElementAtOrDefault(nodeOrBattleIndex);
        return GetMapNode(tierIndex, nodeOrBattleIndex) is MowEventBattleNodeDto node ? battles.Find(battle => battle.battleId == node.battleId) : null;
    }

    /// <summary>
    /// Returns an empty list, not null, without a selected unit or for a tier that is not
    /// configured, so callers can search it at once. Otherwise it is the module's own list and not
    /// a copy, so callers must not change it.
    /// </summary>
    public List<LinearBattleLevelConfigurationDto> GetAllBattleConfigs(int tierIndex)
    {
        if (Module is not { } module || !module.HasSelectedUnit()) return [];
        return (module.IsV2 ? module.battleConfigForSelectedMowV2?.ElementAtOrDefault(tierIndex)?.battles : module.battleConfigForSelectedMow?.ElementAtOrDefault(tierIndex)?.battles) ?? [];
    }

    /// <summary>
    /// A node that does not exist gives null quietly, while a node of another type is also logged
    /// as an error.
    /// </summary>
    public MachineOfWarBattleConfig? GetBattleConfigV2(int tierIndex, int nodeIndex)
    {
        if (GetMapNode(tierIndex, nodeIndex) is not { } node) return null;
        if (node is MowEventBattleNodeDto battle) return GetBattleConfig(tierIndex, nodeIndex) is { } config ? new(config, battle.battleType, nodeIndex) : null;
        ReportWrongType(tierIndex, nodeIndex, MapNodeType.incursionBattle, node.type);
        return null;
    }

    private void ReportWrongType(int tierIndex, int nodeIndex, MapNodeType wanted, MapNodeType type) => _logger.LogError(
        "Trying to get battle config for tier: {0} and nodeIndex: {1}, but that is not of type '{2}' (type: {3})", tierIndex, nodeIndex, wanted, type);

    public MachineOfWarBattleConfig? GetNextBattleConfigV2(int tierIndex, int nodeIndex) => GetNextOrPreviousBattleConfigV2(tierIndex, nodeIndex, next: true);
    public MachineOfWarBattleConfig? GetPreviousBattleConfigV2(int tierIndex, int nodeIndex) => GetNextOrPreviousBattleConfigV2(tierIndex, nodeIndex, next: false);

    /// <summary>
    /// Walks through the map by index, not along its paths, and skips nodes that hold no battle.
    /// From node 3 forwards, with a gift on 4 and a battle on 5, the result carries index 5. Null
    /// means that the end of the map was reached.
    /// </summary>
    private MachineOfWarBattleConfig? GetNextOrPreviousBattleConfigV2(int tierIndex, int nodeIndex, bool next)
    {
        List<MapNodeDto> map = GetMap(Module, tierIndex);
        int step = next ? 1 : -1;
        for (int i = nodeIndex + step; i >= 0 && i < map.Count; i += step)
        {
            if (map[i] is MowEventBattleNodeDto node) return new(GetAllBattleConfigs(tierIndex).Find(battle => battle.battleId == node.battleId), node.battleType, i);
        }
        return null;
    }

    // Progress

    public MachineOfWarBattleState? GetBattleProgress(int tierIndex, int battleIndex)
    {
        // UpdateBattleStateOnVictory and ChangeEnemyHealth write into the level they get from
        // here, so during a run it has to be the run's own object and not a copy.
        if (IsRunStarted(tierIndex))
        {
            if (GetLevelOfRun(battleIndex) is not { } level) return null;
            return new(level, IsV2() ? GetNodeState(battleIndex) : MachineOfWarMapNodeState.Unknown);
        }
        if (GetBattleConfig(tierIndex, battleIndex) is not { } config) return null;
        // Without a run this object is made anew on each call. Its enemies carry only their ids,
        // and changes to them or to the completed flag are lost. The level inside is the saved
        // one, so changes to its stars do last.
        BattleLevelProgressDto saved = new()
        {
            enemies = config.enemies?.ConvertAll(enemy => new BattleEndHealthDto { unitId = enemy }) ?? [],
            level = IsV2() ? GetAllBattleProgressV2(tierIndex)?.GetValueOrDefault(battleIndex) : GetAllBattleProgress(tierIndex)?.ElementAtOrDefault(battleIndex),
        };
        return new(saved, MachineOfWarMapNodeState.Unknown);
    }

    /// <summary>
    /// On a map the position in the list says nothing about the node, so the level is searched by
    /// its nodeIndex. Null when there is no run or no such level.
    /// </summary>
    private BattleLevelProgressDto? GetLevelOfRun(int nodeOrBattleIndex)
    {
        List<BattleLevelProgressDto>? levels = Module?.currentRun?.levels;
        return IsV2() ? levels?.Find(level => level.nodeIndex == nodeOrBattleIndex) : levels?.ElementAtOrDefault(nodeOrBattleIndex);
    }

    public List<CampaignLevelPlayerStateDto>? GetAllBattleProgress(int tierIndex)
    {
        // Empty means that no unit is selected, while null means that nothing is saved for the
        // tier. GetStarProgress relies on null to count the configured battles instead.
        if (Module is not { } module || !module.HasSelectedUnit()) return [];
        // The list is new but holds the run's own level objects. An entry without a level gets an
        // empty stand-by object that is not stored in the run.
        return IsRunStarted(tierIndex) ? module.currentRun?.levels?.ConvertAll(level => level.level ?? new()) ?? [] : GetSavedTier(module, tierIndex)?.levels;
    }

    /// <summary>The same by the nodes of the map.</summary>
    /// <inheritdoc cref="GetAllBattleProgress"/>
    public Dictionary<int, CampaignLevelPlayerStateDto>? GetAllBattleProgressV2(int tierIndex)
    {
        if (Module is not { } module || !module.HasSelectedUnit()) return [];
        return IsRunStarted(tierIndex) ? GetLevelsByNode(module.currentRun?.levels ?? []) : GetSavedTier(module, tierIndex)?.levelsV2;
    }

    private static Dictionary<int, CampaignLevelPlayerStateDto> GetLevelsByNode(List<BattleLevelProgressDto> levels)
    {
        Dictionary<int, CampaignLevelPlayerStateDto> byNode = [];
        // Assigning by key lets the last of two levels with the same node win, where Add would
        // throw.
        foreach (BattleLevelProgressDto level in levels) byNode[level.nodeIndex] = level.level ?? new();
        return byNode;
    }

    /// <summary>
    /// Stars is null rather than 0 when none were earned.
    /// </summary>
    public (int? Stars, int Possible) GetStarProgress(int tierIndex)
    {
        bool isV2 = IsV2();
        ICollection<CampaignLevelPlayerStateDto>? levels = isV2 ? GetAllBattleProgressV2(tierIndex)?.Values : GetAllBattleProgress(tierIndex);
        int stars = levels?.Sum(level => level.stars) ?? 0;
        // Without saved levels, or on a map without stars, the configured battles are counted;
        // otherwise the levels at hand. Five configured battles with nothing saved give 5 times
        // MAX_STARS_OF_LOCATION, while three levels with 3, 2 and 0 stars give 5 stars out of 3
        // times that number.
        int battles = levels == null || isV2 && stars == 0 ? GetAllBattleConfigs(tierIndex).Count : levels.Count;
        return (stars == 0 ? null : stars, battles * MAX_STARS_OF_LOCATION);
    }

    public int? GetCurrentBattleIndex(int tierIndex) => IsRunStarted(tierIndex) ? Module?.currentRun?.completedBattleIndex + 1 ?? 0 : null;

    // Rewards and enemies

    public List<PossibleReward> GetRewardsForLocation(int tierIndex, int nodeOrBattleIndex)
    {
        // A started run without its data gives no rewards, instead of showing them as if no star
        // had been earned.
        if (Module is not { } module || IsRunStarted(tierIndex) && module.currentRun == null) return [];
        return GetPossibleRewardsForLocationAndStars(tierIndex, nodeOrBattleIndex, GetBattleProgress(tierIndex, nodeOrBattleIndex)?.BattleLevelProgress.level?.stars ?? 0);
    }

    private List<PossibleReward> GetPossibleRewardsForLocationAndStars(int tierIndex, int nodeOrBattleIndex, int? currentStars)
    {
        List<Loot> loots = [];
        CampaignLevelLootConfigDto? config = GetBattleConfig(tierIndex, nodeOrBattleIndex)?.loot;
        config.AddBaseLoot(loots);
        config.AddPossibleStarRewardsLeft(loots, currentStars);
        // The calculation is made with the chest as source, and the loot's own source is then put
        // into the reward, so base and star rewards keep the source they were added with.
        return loots.ConvertAll(loot => _lootProgression.CalculatePossibleReward(loot.Table, LootSource.Chest, null, null) with { Source = loot.Source });
    }

    public (List<IUnitModel> Enemies, IUnitModel? MachineOfWar) GetConfiguredEnemyUnitsForBattle(int tierIndex, int nodeOrBattleIndex) =>
        GetConfiguredEnemyUnitsForBattle(GetBattleConfig(tierIndex, nodeOrBattleIndex));

    /// <summary>
    /// A missing battle gives no enemies and no machine. An empty enemyMow counts as no machine,
    /// just like null.
    /// </summary>
    public (List<IUnitModel> Enemies, IUnitModel? MachineOfWar) GetConfiguredEnemyUnitsForBattle(LinearBattleLevelConfigurationDto? battleConfig) => (
        battleConfig?.enemies?.ConvertAll(enemy => _unitProgression.GetUnitOfAnyKind(enemy)) ?? [],
        string.IsNullOrEmpty(battleConfig?.enemyMow) ? null : _unitProgression.GetUnitOfAnyKind(battleConfig.enemyMow));

    /// <summary>
    /// Combines the configured units with the health stored for the battle. Without stored health
    /// the result is empty, even if a machine is configured.
    /// </summary>
    public (List<UnitModelWithHealth> Enemies, UnitModelWithHealth? MachineOfWar) GetEnemyUnitsForBattle(int tierIndex, int battleIndex)
    {
        if (GetBattleProgress(tierIndex, battleIndex)?.BattleLevelProgress.enemies is not { } health) return ([], null);
        (List<IUnitModel> enemies, IUnitModel? machine) = GetConfiguredEnemyUnitsForBattle(tierIndex, battleIndex);
        // Units and health are paired by position, so both lists must keep the order of the
        // configuration. Zip ends with the shorter list: five units with four health entries give
        // four enemies. No health is stored for the machine, so it gets 0.
        return (
            [.. enemies.Zip(health, (enemy, left) => new UnitModelWithHealth(enemy, left.startHP, left.remainingHP, isNpc: true))],
            machine == null ? null : new(machine, 0, isNpc: true));
    }

    // Battles

    public void StartBattle(int nodeOrBattleIndex, TempBattleData battleData)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module))
        {
            _logger.LogError("Could not find mow event when starting battle.");
            return;
        }
        // Has to be checked before the counter goes up. Only the first battle of a run finds 0
        // here, so lastRunStartLineup keeps the heroes with which the run began.
        if (module.startedBattlesInCurrentRun == 0) module.lastRunStartLineup = battleData.Units?.ConvertAll(hero => hero.heroId!);
        module.startedBattlesInCurrentRun++;
        _battleReconciliationProgression.StartBattle(battleData.BattleId, GameMode.MachinesOfWarEvent, liveEvent.liveEventId);
        _gameEventService.StartMachinesOfWarEventLocation(liveEvent.liveEventId, battleData.BattleId, nodeOrBattleIndex, battleData.Units);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// Ends a battle in a fixed order: quests, loot, report, then local progress and health, and
    /// the save last. A battle given up before deployment changes neither progress nor health.
    /// </summary>
    public LootResult CompleteBattle(
        BattleEnd end, BattleOutcome battleOutcome, bool hasSurrenderedBeforeDeployment, LiveEventId liveEventId, int nodeOrBattleIndex, int tierIndex, int stars,
        bool hasLightningVictory)
    {
        if (hasSurrenderedBeforeDeployment)
        {
            // The battle was never fought. Progress of quests that waits to be sent goes with the next battle.
            _battleReconciliationProgression.AbortCurrentBattle();
            return LootResult.Empty();
        }
        // When End returns false, the method leaves before loot, experience or progress are
        // touched.
        if (!end.Battle.End()) return LootResult.Empty();
        // Comes before TakeReport, which receives _questEvents, so that quest progress from this
        // battle can go into its report.
        _questEventHandler.BattleEnded(GameMode.MachinesOfWarEvent, battleOutcome, hasLightningVictory, end.Statistics);
        // Giving up right at the beginning brings no loot.
        int seed = 0;
        // Must run before UpdateBattleStateOnVictory, because star rewards depend on the stars
        // held before this battle. Only a retreat skips it, so a defeat passes through here too;
        // the seed then stays 0 for a retreat.
        LootResult result = battleOutcome == BattleOutcome.Retreat ? LootResult.Empty() : HandleLootRewards(nodeOrBattleIndex, tierIndex, stars, hasLightningVictory, 0, out seed);
        _gameEventService.EndMachinesOfWarEventLocation(
            end.TakeReport(_questEvents, _trackerProgression, seed, result), liveEventId, nodeOrBattleIndex, end.Enemies, stars, hasLightningVictory);
        _battleReconciliationProgression.ClearReconciliationData();
        foreach (var (unit, xp) in end.Xp) _unitProgression.GrantXpLocally(unit, xp);
        if (battleOutcome == BattleOutcome.Win)
        {
            UpdateBattleStateOnVictory(stars, hasLightningVictory, tierIndex, nodeOrBattleIndex);
            _battlePassProgression.AddScorePointsForVictory(GameMode.MachinesOfWarEvent);
        }
        // The lineup and the health of both sides are stored after every outcome, not just a win,
        // so damage carries over to the next attempt.
        UpdateLastUsedLineup(end.Battle.Units);
        UpdatePlayerUnitsHp(end.Heroes);
        UpdateEnemyUnitsHp(end.Enemies, nodeOrBattleIndex, tierIndex);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return result;
    }

    /// <summary>
    /// Collects base loot and star rewards, then draws the real rewards from them. The seed is
    /// handed out because the report to the server needs it.
    /// </summary>
    private LootResult HandleLootRewards(int battleIndex, int tierIndex, int stars, bool hasLightningVictory, int lootMultiplierPct, out int seed)
    {
        List<Loot> loots = [];
        CampaignLevelLootConfigDto? config = GetBattleConfig(tierIndex, battleIndex)?.loot;
        config.AddBaseLoot(loots);
        // Gets the new stars and those already held. A win with 3 stars after an earlier one with
        // 1 passes 3 and 1; had the progress been updated first, it would pass 3 and 3.
        config.AddRewardedStarRewards(loots, stars, GetBattleProgress(tierIndex, battleIndex)?.BattleLevelProgress.level?.stars ?? 0);
        // The generator is renewed right before the draw, so the reported seed belongs to exactly
        // this loot.
        seed = _random.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(
            GameMode.MachinesOfWarEvent, _random, loots, hasLightningVictory, lootMultiplierPct, LootSource.MachinesOfWar, null);
        CheckRewardsForBonusPayouts(result.Rewards);
        return result;
    }

    /// <summary>
    /// Writes a win into the run and into the saved progress of the tier. CompleteBattle calls it
    /// only for wins, after the loot has been worked out.
    /// </summary>
    private void UpdateBattleStateOnVictory(int stars, bool hasLightningVictory, int tierIndex, int battleIndex)
    {
        if (Module is not { } module || GetBattleProgress(tierIndex, battleIndex)?.BattleLevelProgress is not { } progress)
        {
            _logger.LogWarning($"Could not find battleProgress when completing battle: {tierIndex}, {battleIndex}");
            return;
        }
        MowEventTierProgressDto? tier = GetSavedTier(module, tierIndex);
        CampaignLevelPlayerStateDto? saved = module.IsV2 ? tier?.levelsV2?.GetValueOrDefault(battleIndex) : tier?.levels?.ElementAtOrDefault(battleIndex);
        // A run level without state takes over the saved object itself, if there is one; both
        // entries of the loop below are then the same object, and writing twice does no harm.
        progress.level ??= saved ?? new();
        // A weaker win does not take stars from the level: 2 stars now with 3 already held leaves
        // 3.
        int best = Math.Max(stars, progress.level.stars);
        foreach (CampaignLevelPlayerStateDto? level in (CampaignLevelPlayerStateDto?[])[saved, progress.level])
        {
            if (level == null) continue;
            level.stars = best;
            // Is only ever switched on here, so a later win without lightning victory keeps it.
            if (hasLightningVictory) level.lightningVictory = true;
        }
        progress.completed = true;
        if (module.currentRun != null) module.currentRun.completedBattleIndex = battleIndex;
    }

    /// <param name="enemyHealth">The health of the enemies, in the order of the configuration.</param>
    private void UpdateEnemyUnitsHp(List<BattleEndHealthDto> enemyHealth, int battleIndex, int tierIndex) =>
        ChangeEnemyHealth(battleIndex, tierIndex, "updating", (i, enemy) => i < enemyHealth.Count ? enemyHealth[i].remainingHP : enemy.remainingHP);

    private void SetEnemyUnitsHp(int remainingHp, int battleIndex, int tierIndex) => ChangeEnemyHealth(battleIndex, tierIndex, "setting", (_, _) => remainingHp);

    /// <summary>
    /// Replaces the health of each stored enemy by what getHealth returns for its position and
    /// present entry. When updating, an enemy beyond the end of the reported list keeps its health:
    /// with three reports for four enemies, the fourth stays as it was.
    /// </summary>
    private void ChangeEnemyHealth(int battleIndex, int tierIndex, string doing, Func<int, BattleEndHealthDto, int> getHealth)
    {
        if (GetBattleProgress(tierIndex, battleIndex)?.BattleLevelProgress.enemies is not { } enemies)
        {
            _logger.LogError($"Battle progress not found when {doing} enemy hp.");
            return;
        }
        // Each entry is copied with its new health and must be written back by index, or the list
        // would keep the old one.
        for (int i = 0; i < enemies.Count; i++) enemies[i] = enemies[i] with { remainingHP = getHealth(i, enemies[i]) };
    }

    // Raids

    public bool HasEnoughTicketsToRaidLocation() => _resourceProgression.HasResourceAmount(ResourceType.raidTicket, RAID_TICKET_COST_PER_RAID);

    /// <summary>
    /// Wins a battle without fighting, in exchange for tickets. All checks come before the payment,
    /// so a raid that returns null costs nothing.
    /// </summary>
    public LootResult? RaidLocation(int tierIndex, int battleIndex)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out MachinesOfWarEventModuleData? module))
        {
            _logger.LogError("Could not find mow event when raiding location {0}.{1}", tierIndex, battleIndex);
            return null;
        }
        if (GetBattleConfig(tierIndex, battleIndex) is not { loot: { } loot } config)
        {
            _logger.LogError("Could not find battle location when raiding {0}.{1}", tierIndex, battleIndex);
            return null;
        }
        if (!HasEnoughTicketsToRaidLocation()) return null;
        AddBreadcrumb("Raiding MoWe location: {0}.{1}", tierIndex, battleIndex);
        _resourceProgression.ReduceResourceLocally(ResourceType.raidTicket, RAID_TICKET_COST_PER_RAID);
        List<Loot> loots = [];
        // Only base loot is added: a raid earns no star rewards and leaves the stars as they are.
        loot.AddBaseLoot(loots);
        _battlePassProgression.AddScorePointsForRaid(GameMode.MachinesOfWarEvent);
        int seed = _random.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(GameMode.MachinesOfWarEvent, _random, loots, false, 0, LootSource.MachinesOfWar, null);
        _questEventHandler.LocationRaided(GameMode.MachinesOfWarEvent, battleIndex, config.enemies ?? [], isLightningRaid: false);
        // Marks all enemies as beaten. This lasts only during a run, since otherwise the health
        // list is a temporary one.
        SetEnemyUnitsHp(0, battleIndex, tierIndex);
        if (module.currentRun != null)
        {
            module.currentRun.completedBattleIndex = battleIndex;
            if (module.IsV2 && GetLevelOfRun(battleIndex) is { } level) level.completed = true;
        }
        // Claimed after the payment, loot and quest steps, so that changes they have recorded go
        // out with this raid.
        List<TrackerChangeDto> trackerChanges = _trackerProgression.ClaimTrackerChanges();
        _gameEventService.RaidMachinesOfWarEventLocation(
            liveEvent.liveEventId, battleIndex, seed, _questEvents.ClaimQuestChanges(), trackerChanges, GetRewards(result));
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return result;
    }

    /// <summary>
    /// Flattens the result and drops entries that are not of type Reward.
    /// </summary>
    private static List<Reward> GetRewards(LootResult result) => [.. result.Rewards.IterateOverRewards().OfType<Reward>()];

    private void AddBreadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Campaign, format, args);

    // For developers. A server has tools of its own.

    /// <summary>Marks everything that leads to a battle as won. The gifts on the way are not given.</summary>
    public void Cheat_ForwardToBattle(int nodeOrBattleIndex)
    {
        if (Module is not { currentRun: { levels: { } levels } run } module) return;
        // In the list form the way is simply all earlier positions: battle 3 gives 0, 1 and 2. Max
        // is needed because Range throws for a negative count.
        List<int> way = IsV2() ? GetWayTo(module, nodeOrBattleIndex) : [.. Enumerable.Range(0, Math.Max(0, nodeOrBattleIndex))];
        // Gifts on the way are marked as claimed, and Union keeps earlier claims without doubling
        // them.
        if (IsV2()) run.claimedNodesIndices = [.. (run.claimedNodesIndices ?? []).Union(way.Where(node => GetMapOfRun(module)[node].type == MapNodeType.incursionEnhancement))];
        foreach (var (index, level) in levels.Index())
        {
            if (!way.Contains(IsV2() ? level.nodeIndex : index)) continue;
            // The next line writes stars, so a level must exist. It raises 0 stars to 1 and leaves
            // higher counts alone.
            level.level ??= new();
            (level.completed, level.level.stars) = (true, Math.Max(1, level.level.stars));
        }
        // One less than the target, so that GetCurrentBattleIndex returns the target: 3 is stored
        // as 2, and 0 as -1.
        run.completedBattleIndex = nodeOrBattleIndex - 1;
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>A way that leads to the node; at forks the one that the player took.</summary>
    private List<int> GetWayTo(MachinesOfWarEventModuleData module, int nodeIndex)
    {
        // Filled backwards from the target, which is not added at the start. If node 5 is unlocked
        // by 3 and 4, only 4 is completed, and 4 is unlocked by 1, which has no locks, the way is
        // 4, 1.
        List<int> way = [];
        for (int? node = nodeIndex; GetMapOfRun(module).ElementAtOrDefault(node.Value)?.unlockedBy is { Count: > 0 } locks;)
        {
            // Where no unlocking node is completed, the first one is taken.
            node = (locks.Find(unlocking => IsNodeCompleted(module, unlocking.index)) ?? locks[0]).index;
            // Ends the walk on a map whose nodes unlock each other in a circle, which would
            // otherwise go on for ever.
            if (way.Contains(node.Value)) break;
            way.Add(node.Value);
        }
        return way;
    }

    public void Cheat_UnlockTier(int tierIndex)
    {
        if (Module?.GetProgressForChosenUnit() is not { } progress) return;
        // Only raises the tier: with 4 reached, unlocking 2 leaves 4.
        progress.highestReachedTier = Math.Max(progress.highestReachedTier, tierIndex);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <param name="skipUnits">How many units are left as they are.</param>
    /// <param name="remainingHealth">The new health; null heals fully.</param>
    public void Cheat_SetUnitsHealth(int skipUnits, int? remainingHealth)
    {
        // Health is capped at the unit's maximum, so 150 for a unit with 100 gives 100. Skipped
        // units are the first ones in the stored order.
        foreach (UnitStateDto unit in GetUnitStateComponent()?.units?.Skip(skipUnits) ?? []) unit.remainingHp = Math.Min(unit.maxHp, remainingHealth ?? unit.maxHp);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>Lets only as many heroes live as the run needs to go on.</summary>
    public void Cheat_ReduceToMinUnits() => Cheat_SetUnitsHealth(MinLivingHeroes, 0);

    /// <summary>Makes the enemies anew from the present content, with full health.</summary>
    public void Cheat_RecalculateEnemies(Action<bool>? callback)
    {
        var (levels, tier) = (Module?.currentRun?.levels, Module?.selectedTier ?? 0);
        // Levels are changed in place. A battle without configuration ends up with an empty enemy
        // list. Without a run nothing is changed and the callback is told false.
        foreach (var (index, level) in (levels ?? []).Index()) level.enemies = GetUnhurt(GetBattleConfig(tier, IsV2() ? level.nodeIndex : index)?.enemies, _unitProgression);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        callback?.Invoke(levels != null);
    }

    /// <summary>
    /// Builds the health entries for enemies that have not been fought yet, in the order of the
    /// configuration, which later pairing by position needs. An enemy whose stats give 80 health
    /// starts with 80 and has 80 left. Null gives an empty list.
    /// </summary>
    public static List<BattleEndHealthDto> GetUnhurt(List<string>? enemies, IUnitProgression units) => enemies?.ConvertAll(enemy =>
    {
        int health = units.GetNpcUnit(enemy).GetStats().Health;
        return new BattleEndHealthDto { unitId = enemy, startHP = health, remainingHP = health };
    }) ?? [];
}
