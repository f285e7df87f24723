/*
 * Turns the state of a line-up and the war's config into points, without keeping any state. The
 * score left for a slot joins two parts, points per unit and a bonus for the whole line-up, while
 * the average and the breakdown read the config alone. Missing lists in slot or config count as
 * empty.
 */
namespace KalnMeta;

/// <summary>Computes the points for attacks by the rules of a war.</summary>
public static class GuildWarsScoreCalculator
{
    private const int NoScore = -1;

    public static ScoreLeftForWarZoneSlot GetScoreLeftForWarZoneSlot(WarZoneSlotDto slot, GuildWarConfigDto config)
    {
        // The bonus can be -1 for "no points"; raising it to 0 keeps it from lowering the total.
        int lineup = Math.Max(0, GetEliminateLineUpScore(slot, config)), unitsLeft = CountAlive(slot);
        int total = GetKillUnitsScore(slot, config, onlyDefeated: false) + lineup;
        // With 5 defenders, 2 of them alive, 10 points per unit and a bonus of 50, this gives 50
        // and 20 still to win, a total of 100 and 2 units left.
        return slot.IsDefeated() ? new(0, 0, total, unitsLeft) : new(lineup, GetKillUnitsScore(slot, config, onlyDefeated: true), total, unitsLeft);
    }

    /// <param name="onlyDefeated">Whether to count only the units that can still be defeated.</param>
    public static int GetKillUnitsScore(WarZoneSlotDto slot, GuildWarConfigDto config, bool onlyDefeated) =>
        (onlyDefeated ? CountAlive(slot) : slot.defendingUnits?.Count ?? 0) * config.scoreFromUnitKilled;

    /// <returns>-1 when there were too many attempts or losses for any points.</returns>
    public static int GetEliminateLineUpScore(WarZoneSlotDto slot, GuildWarConfigDto config)
    {
        // A standing line-up is judged by the attempt to come, so 1 attempt so far looks for an
        // entry that allows 2. Once it is defeated, the number already includes the winning
        // attempt.
        int attempt = slot.IsDefeated() ? slot.attemptNumber : slot.attemptNumber + 1;
        // The first entry that fits wins, so the order of the config's list decides the score.
        return config.scoreForLineupEliminated?.Find(entry => entry.maxAttempts >= attempt && entry.maxUnitsLost >= slot.unitsLost)?.score ?? NoScore;
    }

    /// <returns>(0, 0) when no zone has a score.</returns>
    public static (int Min, int Max) GetMinMaxWarZoneScore(GuildWarConfigDto config) =>
        config.scorePerZoneType is { Count: > 0 } scores ? (scores.Values.Min(), Math.Max(0, scores.Values.Max())) : (0, 0);

    public static int CalculateAverageScorePerBattle(GuildWarConfigDto config)
    {
        var (min, max) = GetMinMaxWarZoneScore(config);
        // The division drops fractions: a first entry of 50, zones from 40 to 170 and 10 per unit
        // give 50 + 5 + 50 = 105.
        return GetLineupEntry(config, 0).score + (min + max) / 40 + 5 * config.scoreFromUnitKilled;
    }

    public static GuildWarPossibleScoreBreakDown GetAllPossibleScores(GuildWarConfigDto config)
    {
        var (min, max) = GetMinMaxWarZoneScore(config);
        return new(
            new(config.scoreFromUnitKilled, 1), Lineup(0), Lineup(1), Lineup(2), Lineup(3), Lineup(4), Lineup(5), new(min), new(max),
            new(config.scoreForFirstLineupEliminated));

        LineupEliminationScore Lineup(int index)
        {
            LineupEliminatedScoreEntryDto entry = GetLineupEntry(config, index);
            return new(entry.score, entry.maxAttempts, entry.maxUnitsLost);
        }
    }

    /// <summary>
    /// An index past the end gives a default entry, so the breakdown has its six line-up scores
    /// even when the config lists fewer.
    /// </summary>
    private static LineupEliminatedScoreEntryDto GetLineupEntry(GuildWarConfigDto config, int index) => config.scoreForLineupEliminated?.ElementAtOrDefault(index) ?? new();
    private static int CountAlive(WarZoneSlotDto slot) => slot.defendingUnits?.Count(unit => !unit.IsDefeated()) ?? 0;
}
