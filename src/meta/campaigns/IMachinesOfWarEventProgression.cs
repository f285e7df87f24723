using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The event of the machines of war. The player chooses a machine and plays runs through its tiers with heroes whose wounds last from battle to
/// battle. Tiers count from 0. Battles are named by their place in the tier, or by their node where the tier has a map (<see cref="IsV2()"/>).
/// Without an event everything answers none, false, 0 or empty.
/// </summary>
public interface IMachinesOfWarEventProgression : IResourceBonusCalculator, ILiveEventBasedProgression<MachinesOfWarEventModuleData>
{
    /// <summary>A state of the server has come.</summary>
    event Action? OnStateUpdated;

    /// <summary>What runs cost.</summary>
    /// <returns>None without an event.</returns>
    IAbstractStaminaProgression? GetStaminaProgression();

    // Machines

    string? GetChosenUnit();
    IReadOnlyList<MowEventTrackConfigDto> GetSelectableUnits();
    int GetMinUnitsOfGrandAllianceNeeded();
    List<string> GetNewUnits();
    List<string> GetUpdatedUnits();
    void SelectUnit(string unitId, Action<MowEventActionResult>? onComplete);
    bool ShouldShowUpdatedEventInfoPopup(string unitId);
    IReadOnlyCollection<string> GetAllowedFactions(string machineOfWarUnitId);

    /// <summary>The tiers of the chosen machine have maps.</summary>
    bool IsV2();

    /// <summary>The tiers of the machine have maps.</summary>
    bool IsV2(string unitId);

    // Tiers and runs

    /// <summary>The caller has made sure that the player can pay for it and has enough heroes.</summary>
    void StartRun(int tier, Action<MowEventActionResult>? onComplete);
    void EndRun();
    RunStatus IsRunOver();
    bool IsRunStarted(int tierIndex);

    /// <returns>None between runs.</returns>
    int? GetCurrentTier();
    List<MowEventTierConfigDto> GetTiers();
    Rarity GetTierRarity(int tierIndex);
    string? GetVisualId(int? tierIndex);
    int GetHighestReachedTierForChosenUnit();
    int GetTotalTiersForUnit(string unitId);
    List<bool> GetCompletedTiers(string unitId);

    /// <summary>The heroes of the run. Between runs the player's own, as good as the tier allows, for this machine or else the chosen one.</summary>
    List<UnitModelWithHealth> GetAvailableUnits(int? tierIndex, string? machineOfWarUnitId);

    /// <summary>The player's own heroes.</summary>
    List<IUnitModel> GetAvailableUnits(string machineOfWarUnitId, Rarity? capByRarity);

    /// <summary>To begin the next battle with.</summary>
    List<string> GetLineup();

    /// <summary>Of a battle that the game has left.</summary>
    void KeepWounds(List<HeroDetailDto> heroes);

    // Battles

    LinearBattleLevelConfigurationDto? GetBattleConfig(int tierIndex, int nodeOrBattleIndex);
    List<LinearBattleLevelConfigurationDto> GetAllBattleConfigs(int tierIndex);
    MachineOfWarBattleState? GetBattleProgress(int tierIndex, int battleIndex);

    /// <returns>None for a tier that was never played.</returns>
    List<CampaignLevelPlayerStateDto>? GetAllBattleProgress(int tierIndex);

    /// <returns>No stars are none.</returns>
    (int? Stars, int Possible) GetStarProgress(int tierIndex);

    /// <returns>None without a run in this tier.</returns>
    int? GetCurrentBattleIndex(int tierIndex);
    List<PossibleReward> GetRewardsForLocation(int tierIndex, int nodeOrBattleIndex);

    /// <summary>With the health that they have left.</summary>
    (List<UnitModelWithHealth> Enemies, UnitModelWithHealth? MachineOfWar) GetEnemyUnitsForBattle(int tierIndex, int battleIndex);
    (List<IUnitModel> Enemies, IUnitModel? MachineOfWar) GetConfiguredEnemyUnitsForBattle(int tierIndex, int nodeOrBattleIndex);
    (List<IUnitModel> Enemies, IUnitModel? MachineOfWar) GetConfiguredEnemyUnitsForBattle(LinearBattleLevelConfigurationDto? battleConfig);
    void StartBattle(int nodeOrBattleIndex, TempBattleData battleData);

    /// <returns>What the player got.</returns>
    LootResult CompleteBattle(
        BattleEnd end, BattleOutcome battleOutcome, bool hasSurrenderedBeforeDeployment, LiveEventId liveEventId, int nodeOrBattleIndex, int tierIndex, int stars,
        bool hasLightningVictory);

    /// <summary>Wins a battle without a fight. The caller has made sure that the player may.</summary>
    LootResult? RaidLocation(int tierIndex, int battleIndex);
    bool HasEnoughTicketsToRaidLocation();

    // Maps

    List<MachineOfWarMapNode> GetAllMapNodes(int tierIndex);

    /// <param name="excludeChests">Each chest counts for a step.</param>
    int GetMaxNodeDepth(int tierIndex, bool excludeChests);

    /// <summary>In the run.</summary>
    MachineOfWarMapNodeState GetNodeState(int nodeIndex);

    /// <summary>Those that this one opens.</summary>
    List<int> GetNodesUnlockedBy(int nodeIndex);

    MachineOfWarBattleConfig? GetBattleConfigV2(int tierIndex, int nodeIndex);
    MachineOfWarBattleConfig? GetNextBattleConfigV2(int tierIndex, int nodeIndex);
    MachineOfWarBattleConfig? GetPreviousBattleConfigV2(int tierIndex, int nodeIndex);

    // Chests

    ChestId? GetBattleChest(int tierIndex, int battleIndex);

    /// <summary>By battle.</summary>
    Dictionary<int, BattleChest> GetBattleChests(int tierIndex);

    /// <returns>None when there is nothing to claim.</returns>
    LootResult? ClaimTieredChest(int battleIndex);
    MachineOfWarChestState? GetBattleChestV2(int tierIndex, int nodeIndex);
    MachineOfWarChestState? GetFinalBattleChestV2(int tierIndex);

    /// <inheritdoc cref="ClaimTieredChest"/>
    LootResult? ClaimTieredChestV2(int nodeIndex);

    // Enhancements

    MachineOfWarEnhancementConfig? GetEnhancementConfig(int tierIndex, int nodeIndex);
    int GetEnhancementStack(MachineOfWarEventEnhancementType enhancementType, bool includeUnitTargetingEnhancements);
    MachineOfWarEnhancementState GetEnhancementState(int tierIndex, int nodeIndex);
    List<MachineOfWarEventEnhancementType> GetEnhancementsForUnit(string unitId);

    /// <summary>By the id of the enhancement.</summary>
    Dictionary<string, MachineOfWarActiveEnhancement> GetActiveEnhancements();

    /// <returns>The heroes as they are now; empty when there is nothing to claim.</returns>
    List<UnitModelWithHealth> ApplyHealEnhancement(List<string> unitIds, int tierIndex, int nodeIndex);

    /// <inheritdoc cref="ApplyHealEnhancement"/>
    List<UnitModelWithHealth> ApplyResurrectEnhancement(List<string> unitIds, int tierIndex, int nodeIndex);

    /// <summary>Gives an ability for the rest of the run, to these heroes or to all.</summary>
    void ApplyGenericEnhancement(List<string> unitIds, int tierIndex, int nodeIndex);

    /// <summary>How often the player got what the event's bonus adds to.</summary>
    int GetNumBonusPayouts();

    // For developers

    void Cheat_ForwardToBattle(int nodeOrBattleIndex);
    void Cheat_UnlockTier(int tierIndex);
    void Cheat_SetUnitsHealth(int skipUnits, int? remainingHealth);
    void Cheat_ReduceToMinUnits();

    /// <param name="callback">Hears whether there is a run.</param>
    void Cheat_RecalculateEnemies(Action<bool>? callback);
}
