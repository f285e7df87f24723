using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The event of the machines of war. The player chooses a machine and plays runs through its tiers, with heroes whose wounds last from battle to battle. Tiers are counted from 0. Battles are named by their index in the tier or, in tiers with a map (<see cref="IsV2()"/>), by their node. Without an event the methods answer null, false, 0 or an empty list.
/// </summary>
public interface IMachinesOfWarEventProgression : IResourceBonusCalculator, ILiveEventBasedProgression<MachinesOfWarEventModuleData>
{
    /// <summary>Raised when a state of the server has come.</summary>
    event Action? OnStateUpdated;

    /// <summary>The tokens that runs cost.</summary>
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

    /// <summary>Whether the tiers of the chosen machine have maps.</summary>
    bool IsV2();

    /// <summary>Whether the tiers of the given machine have maps.</summary>
    bool IsV2(string unitId);

    // Tiers and runs

    /// <summary>Begins a run. The caller has to check that the player can pay for it and has enough heroes.</summary>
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

    /// <summary>The heroes of the run. Between runs these are the player's heroes for the given machine, or else the chosen one, with the rarity limited by the tier.</summary>
    List<UnitModelWithHealth> GetAvailableUnits(int? tierIndex, string? machineOfWarUnitId);

    /// <summary>The player's heroes who can fight beside the machine.</summary>
    List<IUnitModel> GetAvailableUnits(string machineOfWarUnitId, Rarity? capByRarity);

    /// <summary>The heroes proposed for the next battle.</summary>
    List<string> GetLineup();

    /// <summary>Keeps the wounds of heroes from a battle that was left when the game ended.</summary>
    void KeepWounds(List<HeroDetailDto> heroes);

    // Battles

    LinearBattleLevelConfigurationDto? GetBattleConfig(int tierIndex, int nodeOrBattleIndex);
    List<LinearBattleLevelConfigurationDto> GetAllBattleConfigs(int tierIndex);
    MachineOfWarBattleState? GetBattleProgress(int tierIndex, int battleIndex);

    /// <returns>Null for a tier that was never played.</returns>
    List<CampaignLevelPlayerStateDto>? GetAllBattleProgress(int tierIndex);

    /// <returns>Stars is null when the player has none.</returns>
    (int? Stars, int Possible) GetStarProgress(int tierIndex);

    /// <returns>Null without a run in this tier.</returns>
    int? GetCurrentBattleIndex(int tierIndex);
    List<PossibleReward> GetRewardsForLocation(int tierIndex, int nodeOrBattleIndex);

    /// <summary>The enemies of a battle with the health that they have left.</summary>
    (List<UnitModelWithHealth> Enemies, UnitModelWithHealth? MachineOfWar) GetEnemyUnitsForBattle(int tierIndex, int battleIndex);
    (List<IUnitModel> Enemies, IUnitModel? MachineOfWar) GetConfiguredEnemyUnitsForBattle(int tierIndex, int nodeOrBattleIndex);
    (List<IUnitModel> Enemies, IUnitModel? MachineOfWar) GetConfiguredEnemyUnitsForBattle(LinearBattleLevelConfigurationDto? battleConfig);
    void StartBattle(int nodeOrBattleIndex, TempBattleData battleData);

    /// <returns>The player's rewards.</returns>
    LootResult CompleteBattle(
        BattleEnd end, BattleOutcome battleOutcome, bool hasSurrenderedBeforeDeployment, LiveEventId liveEventId, int nodeOrBattleIndex, int tierIndex, int stars,
        bool hasLightningVictory);

    /// <summary>Wins a battle without a fight. The caller has to check that the player may.</summary>
    LootResult? RaidLocation(int tierIndex, int battleIndex);
    bool HasEnoughTicketsToRaidLocation();

    // Maps

    List<MachineOfWarMapNode> GetAllMapNodes(int tierIndex);

    /// <param name="excludeChests">Whether chests are left out, each of which counts as a step.</param>
    int GetMaxNodeDepth(int tierIndex, bool excludeChests);

    /// <summary>The state of a node in the current run.</summary>
    MachineOfWarMapNodeState GetNodeState(int nodeIndex);

    /// <summary>The nodes that open when this one is completed.</summary>
    List<int> GetNodesUnlockedBy(int nodeIndex);

    MachineOfWarBattleConfig? GetBattleConfigV2(int tierIndex, int nodeIndex);
    MachineOfWarBattleConfig? GetNextBattleConfigV2(int tierIndex, int nodeIndex);
    MachineOfWarBattleConfig? GetPreviousBattleConfigV2(int tierIndex, int nodeIndex);

    // Chests

    ChestId? GetBattleChest(int tierIndex, int battleIndex);

    /// <summary>The chests by the index of their battle.</summary>
    Dictionary<int, BattleChest> GetBattleChests(int tierIndex);

    /// <returns>Null when there is nothing to claim.</returns>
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

    /// <summary>The enhancements of the run by their ids.</summary>
    Dictionary<string, MachineOfWarActiveEnhancement> GetActiveEnhancements();

    /// <returns>The heroes after the healing; empty when there is nothing to claim.</returns>
    List<UnitModelWithHealth> ApplyHealEnhancement(List<string> unitIds, int tierIndex, int nodeIndex);

    /// <inheritdoc cref="ApplyHealEnhancement"/>
    List<UnitModelWithHealth> ApplyResurrectEnhancement(List<string> unitIds, int tierIndex, int nodeIndex);

    /// <summary>Gives an ability to these heroes, or to all, for the rest of the run.</summary>
    void ApplyGenericEnhancement(List<string> unitIds, int tierIndex, int nodeIndex);

    /// <summary>How often the player was given resources that the event's bonus raises.</summary>
    int GetNumBonusPayouts();

    // For developers

    void Cheat_ForwardToBattle(int nodeOrBattleIndex);
    void Cheat_UnlockTier(int tierIndex);
    void Cheat_SetUnitsHealth(int skipUnits, int? remainingHealth);
    void Cheat_ReduceToMinUnits();

    /// <param name="callback">Is told whether there is a run.</param>
    void Cheat_RecalculateEnemies(Action<bool>? callback);
}
