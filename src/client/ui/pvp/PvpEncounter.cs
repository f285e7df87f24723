/*
 * Keeps one arena opponent as flat fields, filled once when the object is made, so that numbers
 * such as level and rating do not follow later changes of the progression data. The opponent's
 * league and the season come from the caller, not from that data. Both rating losses are kept side
 * by side, and GetRatingLoss leaves it to its caller to say which one counts.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>An opponent in the arena, with what can be won or lost.</summary>
public sealed class PvpEncounter(PvpEncounterProgressionData data, int opponentLeagueIndex, int currentSeasonIndex)
{
    public string? opponentId = data.opponent.userId;
    public int opponentLevel = data.opponent.level;
    public string? opponentName = data.opponent.displayName;
    public int opponentRating = data.opponent.rating;

    /// <summary>The opponent's place, counted from 0.</summary>
    public int opponentPosition = data.opponent.position;

    public int ratingLoss = data.ratingLoss;
    public int reducedRatingLoss = data.reducedRatingLoss;
    public int pvpSeason = currentSeasonIndex;
    public PvpEncounterId encounterId = data.encounterId;
    public string? boardId = data.boardId;
    public int spawnPointsSet = data.spawnPointsSet;
    public PvpOpponentProgressionData opponentProgressionData = data.opponent;
    public int opponentLeagueIndex = opponentLeagueIndex;

    public int ratingGain { get; } = data.ratingGain;

    public int GetRatingLoss(bool useReducedRatingLoss) => useReducedRatingLoss ? reducedRatingLoss : ratingLoss;

    public override string ToString() =>
        $"opponentId: {opponentId}, opponentName: {opponentName}, pvpSeason: {pvpSeason}, encounterId: {encounterId}, opponentLeagueIndex: {opponentLeagueIndex}";
}
