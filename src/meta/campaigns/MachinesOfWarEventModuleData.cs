/*
 * Stores the state and configuration of the event as plain data: the chosen unit, its current run,
 * its battles and the progress kept for units and their tiers. Battles come in two shapes, and the
 * event version of the selected unit decides which one is read. In the list form a battle is known
 * by its position, while version 2 puts battles on nodes of a map and knows them by node index.
 * MachinesOfWarEventProgression reads these objects and changes them in place.
 */
using KalnBattle;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The data of the machines of war event, in which the player goes through the tiers of a machine in runs.</summary>
public class MachinesOfWarEventModuleData : LiveEventProgressionDataModule
{
    public string? selectedUnitId;
    public int? selectedTier;
    public int selectedUnitEventVersion;
    public List<string>? lastUsedLineup;
    public List<string>? lastRunStartLineup;
    /// <summary>
    /// Counted up by StartBattle. While it is 0, the next start also stores its heroes in
    /// lastRunStartLineup; later starts leave that list alone.
    /// </summary>
    public int startedBattlesInCurrentRun;
    public MoWEventCurrentTierStateDto? currentRun;
    /// <summary>
    /// Found by tier index. Either this list or the next one is read, depending on IsV2.
    /// </summary>
    public List<MowTierBattlesConfigDto>? battleConfigForSelectedMow;
    public List<MowTierBattlesConfigV2Dto>? battleConfigForSelectedMowV2;
    public List<MowEventProgressDto>? eventProgress;
    public MowEventConfigDto? mowConfig;
    public LiveEventECBonusDto? ecBonus;
    public int ecBonusPayouts;

    /// <summary>Whether the battles lie on a map.</summary>
    [JsonIgnore] public bool IsV2 => selectedUnitEventVersion == 2;
}

public class MoWEventCurrentTierStateDto
{
    /// <summary>
    /// In the list form the position is the battle index. On a map an entry is searched by its
    /// nodeIndex instead.
    /// </summary>
    public List<BattleLevelProgressDto>? levels;
    /// <summary>
    /// Null counts as nothing completed: GetCurrentBattleIndex turns null into 0, and 2 into 3.
    /// </summary>
    public int? completedBattleIndex;
    public List<int>? claimedTieredRewards;
    public List<int>? claimedNodesIndices;
}

public class BattleLevelProgressDto
{
    public CampaignLevelPlayerStateDto? level;
    /// <summary>The health that enemies have left for the next attempt.</summary>
    public List<BattleEndHealthDto>? enemies;
    public int nodeIndex;
    public bool completed;
}

public class MowEventProgressDto
{
    public string? unitId;
    public bool showUpdatedPopup;
    public int highestReachedTier;
    public List<MowEventTierProgressDto>? tiers;
}

public class MowEventTierProgressDto
{
    public int tier;
    /// <summary>
    /// Read in the list form, by battle position; on a map levelsV2 takes its place.
    /// </summary>
    public List<CampaignLevelPlayerStateDto>? levels;
    /// <summary>The progress of battles by their node on the map.</summary>
    public Dictionary<int, CampaignLevelPlayerStateDto>? levelsV2;
}

public class MowTierBattlesConfigDto
{
    public List<LinearBattleLevelConfigurationDto>? battles;
}

public class MowTierBattlesConfigV2Dto
{
    public List<LinearBattleLevelConfigurationDto>? battles;
    public List<MapNodeDto>? mapNodes;
}

public class LinearBattleLevelConfigurationDto
{
    public string? boardId;
    public int spawnPointsSet;
    public string? battleId;
    public List<string>? enemies;
    public CampaignLevelLootConfigDto? loot;
    public string? enemyMow;
    public int? lightningVictory;
    public int spawnpoints;
    public int difficultyMultiplier;
}

public class MowEventConfigDto
{
    public int minUnitsOfGrandAllianceNeeded;
    public List<MowEventTrackConfigDto>? mows;
    public Dictionary<string, MachineOfWarEventEnhancementConfigDto>? enhancements;
}

public class MowEventTrackConfigDto
{
    public string? unitId;
    public string? visualId;
    public List<string>? allowedFactions;
    public List<string>? tierChestBattleIds;
    public List<MowEventTierConfigDto>? tiers;
    public bool @new;
    public bool updated;
    public int eventVersion;

    [JsonIgnore] public bool IsV2 => eventVersion == 2;
}

public class MowEventTierConfigDto
{
    public int tier;
    public List<ChestId>? chests;
    public Rarity rarity;
    public string? visualIdSuffix;
}

public class MachineOfWarEventEnhancementConfigDto
{
    public MachineOfWarEventEnhancementType type;
    public int? unitAmount;
    public string? abilityId;
    public bool stacks;
}

public class MachineOfWarEventConfigDataDto : LiveEventConfigDataDto;
public class MachineOfWarEventConfigDataMowDto;
public class MachineOfWarEventConfigDataTierDto;
public class LinearBattlesConfigDto;
