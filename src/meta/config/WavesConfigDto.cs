/*
 * Describes two kinds of battle series as nested data, from tracks to tiers to battles to waves.
 * Both share WaveConfigDto for the enemies and rewards of a round, so a change to it affects both.
 * The outer lists start empty, while optional parts further in may be null.
 */
namespace KalnMeta;

public class WavesConfigDto
{
    /// <summary>
    /// Starts as an empty list, so a document without this key can be looped over without a check
    /// for null.
    /// </summary>
    public List<WaveTrackConfigDto> tracks = [];
    public List<XpLevelWithChestDto> levels = [];
    public string? featuredHeroId;
    public HonorYourHeroesConfigDto? honorYourHeroes;
}

public class XpLevelWithChestDto
{
    public int xp;
    public ChestId chestId;
}

public class WaveTrackConfigDto
{
    public List<WaveTierConfigDto> tiers = [];
    public string? allowedGrandAlliance;
}

public class WaveTierConfigDto
{
    public int minHeroPower;
    public string? unlockTeaserHeroId;
    public List<WaveBattleConfigDto> battles = [];
}

public class WaveBattleConfigDto
{
    public int battleNr;
    public string? BoardId;
    public List<WaveConfigDto> waves = [];
}

/// <summary>Enemies that appear in a round.</summary>
public class WaveConfigDto
{
    public int round;
    /// <summary>The enemies for each group of spawn points.</summary>
    public Dictionary<string, List<string>>? enemies;
    public WaveRewardsConfigDto? rewards;
}

public class WaveRewardsConfigDto
{
    public List<string>? guaranteed;
    public List<string>? oneTime;
}

public class HonorYourHeroesConfigDto
{
    public List<RewardByTierConfigDto>? rewardsByTier;
}

public class RewardByTierConfigDto
{
    /// <summary>
    /// Not nullable, so an entry without this key reads as 0, the same as one that states 0.
    /// </summary>
    public int maxTierIndex;
    public List<RewardByProgressionIndexConfigDto>? rewardsByProgressionIndex;
}

public class RewardByProgressionIndexConfigDto
{
    public int maxProgressionIndex;
    public List<PossibleRewardString>? rewards;
}

public class TreasureBeachConfigDto
{
    public List<TreasureBeachTrackConfigDto> tracks = [];
    public int maxStamina;
    /// <summary>The seconds in which battle tokens grow by one step.</summary>
    public int staminaRegenerationTime;
    /// <summary>
    /// The size of one step, so the speed depends on both fields: an amount of 2 with a time of 600
    /// seconds makes 12 an hour.
    /// </summary>
    public int staminaRegenerationAmount;
    public string? metaTutorialId;
    public string? battleTutorialId;
    public string? featuredHeroId;
}

public class TreasureBeachTrackConfigDto
{
    public List<TreasureBeachTierConfigDto> tiers = [];
    public string? allowedGrandAlliance;
}

public class TreasureBeachTierConfigDto
{
    public int index;
    public string? unlockTeaserHeroId;
    public List<TreasureBeachBattleConfigDto>? battles;
}

public class TreasureBeachBattleConfigDto
{
    public int battleNr;
    public string? BoardId;
    public int SpawnPointsSet;
    public int damageToNextEncounter;
    /// <summary>
    /// May be null, unlike the waves of WaveBattleConfigDto, which start as an empty list, so code
    /// that handles both kinds of battle needs a check here.
    /// </summary>
    public List<WaveConfigDto>? waves;
    public List<string>? oneTimeRewards;
}
