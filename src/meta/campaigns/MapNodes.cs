using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

[JsonConverter(typeof(DefaultEnumJsonParser), unknown)]
public enum CampaignBattleType { normal = 0, challenge = 1, boss = 2, unknown = 999 }

/// <summary>A place on the map of an event.</summary>
[JsonConverter(typeof(MapNodeJsonConverter))]
public class MapNodeDto
{
    public MapNodeType type;
    public int index;
    public int nodeDepth;
    public List<CampaignNodeLockDto>? unlockedBy;
    /// <summary>The nodes that are closed when this one is taken.</summary>
    public List<int>? exclusiveWith;
}

public class MapNodeUnknownDto : MapNodeDto;

/// <summary>Another node and the stars that it needs before this one opens.</summary>
public class CampaignNodeLockDto
{
    public int stars;
    public int index;
}

public class CampaignNodeDto : MapNodeDto
{
    /// <summary>The highest rarity that counts in the battle.</summary>
    public UnitRarity rarity;
    public CampaignBattleType battleType;
    public string? campaignBattleId;
    public CampaignEventMasteryLootDto? loot;
}

/// <summary>Rewards for the medals of a battle.</summary>
public class CampaignEventMasteryLootDto
{
    public string? bronzeMedal;
    public string? silverMedal;
    public string? goldMedal;
}

public class MowEventBattleNodeDto : MapNodeDto
{
    public CampaignBattleType battleType;
    public string? battleId;
}

public class MowEventChestNodeDto : MapNodeDto
{
    public ChestId chestId;
}

public class MowEventEnhancementNodeDto : MapNodeDto
{
    public string? enhancementId;
}

public sealed class MapNodeJsonConverter : AEnumTypeToClassJsonConverter<MapNodeType, MapNodeDto>
{
    protected override IReadOnlyDictionary<MapNodeType, Func<MapNodeDto>> Creators { get; } = new Dictionary<MapNodeType, Func<MapNodeDto>>
    {
        [MapNodeType.campaignBattle] = () => new CampaignNodeDto(),
        [MapNodeType.incursionBattle] = () => new MowEventBattleNodeDto(),
        [MapNodeType.incursionEnhancement] = () => new MowEventEnhancementNodeDto(),
        [MapNodeType.chest] = () => new MowEventChestNodeDto(),
    };

    protected override MapNodeType DefaultType => MapNodeType.unknown;
    protected override MapNodeDto CreateDefault() => new MapNodeUnknownDto();
}
