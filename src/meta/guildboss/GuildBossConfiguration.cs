/*
 * Carries the values of one guild-boss battle from the constructor into public fields that can be
 * changed later. Nothing is checked or copied: lists and dictionaries stay shared with the caller,
 * and those passed as null stay null.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>The battle of a guild against a boss or one of its crystals.</summary>
public class GuildBossConfiguration(
    string boardId, string bossUnitId, string? dragonlingUnitId, string? eggUnitId, Rarity bossRarity, int bossHealth, int remainingBossHealth, int maxRoundAmount,
    int spawnPointSetIndex, List<UnitModifier>? bossModifiers, List<string>? enemies, Dictionary<string, List<UnitModifier>>? unitModifiers,
    List<string>? disallowedFactions, string? unitSet)
{
    public string BoardId = boardId;
    public string BossUnitId = bossUnitId;
    /// <summary>
    /// The constructor takes the dragonling before the egg, the reverse of the order here. Both are
    /// strings, so swapped positional arguments would still compile.
    /// </summary>
    public string? EggUnitId = eggUnitId;
    public string? DragonlingUnitId = dragonlingUnitId;
    public int SpawnPointSetIndex = spawnPointSetIndex;
    public Rarity BossRarity = bossRarity;
    public int BossHealth = bossHealth;
    public int RemainingBossHealth = remainingBossHealth;
    public int MaxRoundAmount = maxRoundAmount;
    public List<UnitModifier>? BossModifiers = bossModifiers;
    public List<string>? Enemies = enemies;
    public Dictionary<string, List<UnitModifier>>? UnitModifiers = unitModifiers;
    public List<string>? DisallowedFactions = disallowedFactions;
    public string? UnitSet = unitSet;
}
