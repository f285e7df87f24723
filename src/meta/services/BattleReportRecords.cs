/*
 * Holds the values that describe how a battle went: health, hero details, scores, and progress of
 * quests and trackers. The types are mainly bare public fields without range checks.
 * BattleEndHealthDto copies its values from a BattleEndHealth, and BattleEndHealthTools adds up a
 * list of these into one AccumulatedBattleEndHealthDto.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>A hero's part in a battle.</summary>
public struct HeroDetailDto(string? heroId, int power) : IEquatable<HeroDetailDto>
{
    /// <summary>
    /// The constructor sets only the id and the power; the other fields start at zero or false and
    /// have to be filled afterwards.
    /// </summary>
    public string? heroId = heroId;
    public int power = power;
    public int remainingHpPct;
    public int remainingHp;
    public int abilityUsageCount;
    public int secondaryAbilityUsageCount;
    public int damageDealt;
    public bool borrowed;

    /// <summary>Compares two reports, except for the power and the second ability.</summary>
    public readonly bool Equals(HeroDetailDto other) => heroId == other.heroId && remainingHpPct == other.remainingHpPct && remainingHp == other.remainingHp
        && abilityUsageCount == other.abilityUsageCount && damageDealt == other.damageDealt;
    public override readonly bool Equals(object? obj) => obj is HeroDetailDto other && Equals(other);
    /// <summary>
    /// Equals compares the id too, so equal values share a hash. Values with the same id that
    /// differ elsewhere collide, and Equals tells them apart.
    /// </summary>
    public override readonly int GetHashCode() => heroId?.GetHashCode() ?? 0;
    public override readonly string ToString() =>
        $"HeroDetailDto(heroId: {heroId}, power: {power}, remainingHp: {remainingHp} remainingHpPct: {remainingHpPct}, " +
        $"abilityUsageCount: {abilityUsageCount}, secondAbilityUsageCount: {secondaryAbilityUsageCount}, damageDealt: {damageDealt})";
}

/// <summary>The health of a unit before and after a battle.</summary>
public struct BattleEndHealthDto
{
    public string? unitId;
    public int startHP;
    public int remainingHP;
    public bool isBoss;
    public bool hasFled;

    /// <summary>
    /// Values are assigned by position. As both health values are int, swapping them on one side
    /// would still compile.
    /// </summary>
    public BattleEndHealthDto(BattleEndHealth health) =>
        (unitId, startHP, remainingHP, isBoss, hasFled) = (health.unitId, health.startHP, health.remainingHp, health.isBoss, health.hasFled);

    /// <summary>
    /// Negative after a loss: 100 before and 60 after give -40.
    /// </summary>
    public readonly int GetHealthChange() => remainingHP - startHP;
    public override readonly string ToString() => $"{(isBoss ? "BOSS " : "")}{unitId} {startHP} -> {remainingHP}";
}

/// <summary>The health of one side before and after a battle.</summary>
public record struct AccumulatedBattleEndHealthDto
{
    public int startHP;
    public int remainingHP;
}

public static class BattleEndHealthTools
{
    /// <summary>
    /// Counts each unit in the list, bosses and fled ones included. Units with 100 -&gt; 60 and 50
    /// -&gt; 0 give 150 and 60; an empty list gives 0 and 0, a null list throws.
    /// </summary>
    public static AccumulatedBattleEndHealthDto Accumulate(List<BattleEndHealthDto> healths)
    {
        AccumulatedBattleEndHealthDto sum = default;
        foreach (BattleEndHealthDto health in healths)
        {
            sum.startHP += health.startHP;
            sum.remainingHP += health.remainingHP;
        }
        return sum;
    }
}

/// <summary>Data about the battle of a replay.</summary>
public interface IReplayMetaDataDto;

public class GuildBossReplayMetaDataDto(string? bossUnitId, Rarity rarity) : IReplayMetaDataDto
{
    public string? bossUnitId = bossUnitId;
    public Rarity rarity = rarity;
}

public class TestReplayMetaDataDto : IReplayMetaDataDto;

/// <summary>Progress of a task that the server does not know yet.</summary>
public record struct QuestChangeDto
{
    /// <summary>The name of a <see cref="QuestOwnerType"/>.</summary>
    public string? owner;
    public QuestId questId;
    public int taskIndex;
    public int change;
    public int amount;

    public override readonly string ToString() => $"(owner: {owner}, questId: {questId}, taskIndex: {taskIndex}, change: {change}, amount: {amount})";
}

/// <summary>Points that a tracker gave to a live event.</summary>
public class TrackerChangeDto
{
    public string? sourceId;
    public string? sourceType;
    public string? trackerType;
    public int points;
    public int totalPoints;
}

/// <summary>
/// A class, unlike QuestChangeDto, so two instances with the same values are not equal.
/// </summary>
public class SurvivalWaveActionDto
{
    public int action;
    public int waveIndex;
    public int turnCount;
}

public class SurvivalHeroActionDto
{
    public int action;
    public string? heroId;
    public int turnCount;
}

public class SurvivalScoreBreakdownDto
{
    public int kills;
    public int damage;
    public int waves;
    public int skipTurns;
}

public class CampaignEventBattleScoreBreakdownDto
{
    public int lightningVictory;
    public int pointsFromStars;
    public int starsReached;
    public int pointsFromMastery;
    public int masteryReached;
    /// <summary>
    /// The @ only lets a keyword serve as a name; reflection sees the field as "base".
    /// </summary>
    public int @base;
    public int bonus;

    /// <summary>
    /// Needed for creation without arguments, since the constructor below removes the implicit one.
    /// All fields stay zero.
    /// </summary>
    public CampaignEventBattleScoreBreakdownDto() { }

    /// <summary>
    /// All seven arguments are int, so the compiler does not notice a wrong order, neither in a
    /// call nor between the two tuples.
    /// </summary>
    public CampaignEventBattleScoreBreakdownDto(
        int lightningVictory, int pointsFromStars, int starsReached, int pointsFromMastery, int masteryReached, int @base, int bonus) =>
        (this.lightningVictory, this.pointsFromStars, this.starsReached, this.pointsFromMastery, this.masteryReached, this.@base, this.bonus)
        = (lightningVictory, pointsFromStars, starsReached, pointsFromMastery, masteryReached, @base, bonus);
}
