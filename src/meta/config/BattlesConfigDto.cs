/*
 * Describes the battles part of the game configuration as plain data: campaigns, boards, waves,
 * battle sets and the end tiers of guild boss battles. BattlesConfigDto is the root that
 * GameConfigDto.battles holds, and most other classes here hang below it, while BoardToInclude is
 * listed by GameConfigDto itself. Nullable members may be missing from a document, so readers have
 * to check them.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class BattlesConfigDto
{
    public CampaignsConfigDto campaigns = null!;
    public List<PvpBoardConfigDto>? pvpBoards;
    public List<SyncPvpBoardConfigDto>? syncPvpBoards;
    public WavesConfigDto? waves;
    public TreasureBeachConfigDto treasureBeach = null!;
    public GuildBossBattlesConfigDto? guildBoss;
    public BattleSetsConfigDto battleSets = null!;
    public SyncPvpRulesetConfigsDto? syncPvpRulesetConfigs;
}

public class PvpBoardConfigDto
{
    public string? BoardId;
    public int SpawnPointsSet;
}

public class SyncPvpBoardConfigDto
{
    public string? BoardId;
}

public class BoardToInclude
{
    public string? BoardId;
    public List<string>? SanboxGuildBosses;
}

public class BattleSetConfigDto
{
    public int tier;
    public int battleNr;
    public string boardId = null!;
    public int power;
    public List<BattleObjective>? Objectives;
    public List<BattleSetWaveConfigDto> waves = null!;
    public List<string>? disallowedFactions;
}

public class BattleSetWaveConfigDto
{
    public int round;
    public List<string>? army;
    public List<string>? army2;
    /// <summary>
    /// Null means that there is no score, which stays distinct from a score of 0. The same goes for
    /// army2Score.
    /// </summary>
    public int? armyScore;
    public int? army2Score;
    public List<string>? armyAfterCompletion;
    public List<string>? army2AfterCompletion;
    public Rarity? rarityUpgradeOnCompletion;

    /// <summary>
    /// Gives one line of text for a wave, without the two scores. A wave with round 2 and an army
    /// of a and b begins with "Round: 2, Army: [a, b], Army2: []" when army2 is missing.
    /// </summary>
    public override string ToString() =>
        $"Round: {round}, Army: [{Join(army)}], Army2: [{Join(army2)}], ArmyAfterCompletion: [{Join(armyAfterCompletion)}], " +
        $"Army2AfterCompletion: [{Join(army2AfterCompletion)}], RarityUpgradeOnCompletion: {rarityUpgradeOnCompletion?.ToString() ?? "null"}";

    /// <summary>
    /// string.Join throws on a null list, so an empty one takes its place. A missing and an empty
    /// army therefore look the same in the text.
    /// </summary>
    private static string Join(List<string>? units) => string.Join(", ", units ?? []);
}

/// <summary>The battle sets by their ids.</summary>
public class BattleSetsConfigDto : Dictionary<string, List<BattleSetConfigDto>>;

public class SyncPvpRulesetConfigsDto
{
    public DraftConfigDto? Draft;
}

public class DraftConfigDto
{
    public List<int>? player1DeployTurns;
    public List<int>? player2DeployTurns;
}

public class GuildBossBattlesConfigDto
{
    public GuildBossBattleEndTiersConfigDto? battleEndTiers;
    public string? featuredHeroId;
}

public class GuildBossBattleEndTiersConfigDto
{
    public List<string>? titleTextKey;
    public List<string>? subtitleTextKey;
    public List<GuildBossBattleEndTierConfigDto>? tiers;
}

public class GuildBossBattleEndTierConfigDto
{
    public GuildBossBattleEndTierConditionConfigDto? conditions;
    public List<int>? damageBrackets;
}

public class GuildBossBattleEndTierConditionConfigDto
{
    public Level minPowerLevel;
    public Level maxPowerLevel;
}
