/*
 * Turns the server's leaderboard answer into the table that the client keeps. UpdateLeaderboard
 * hands Refill a row converter, and Refill overwrites the given table in place, so code that
 * already holds the object sees the new rows. The converter builds on ToRowWithoutVisualPosition
 * and adds the rank as text.
 */
using System.Globalization;

namespace KalnMeta;

/// <summary>Reads the tables that the server sends.</summary>
public static class LeaderboardParser
{
    public static void UpdateLeaderboard(string? myUserId, PvpLeaderboardDto leaderboard, PvpLeaderboardResponseDto response) =>
        Refill(leaderboard, response, row => ToPvpLeaderboardPlayer(row, myUserId));

    public static PvpLeaderboardPlayerDto ToPvpLeaderboardPlayer(PvpLeaderboardResponsePlayerDto player, string? myUserId)
    {
        PvpLeaderboardPlayerDto row = ToRowWithoutVisualPosition(player, myUserId);
        // Positions count from 0 and shown ranks from 1, so position 0 becomes "1".
        row.visualPosition = (player.position + 1).ToString(CultureInfo.InvariantCulture);
        return row;
    }

    internal static void Refill(
        PvpLeaderboardDto leaderboard, PvpLeaderboardResponseDto response, Converter<PvpLeaderboardResponsePlayerDto, PvpLeaderboardPlayerDto> toRow)
    {
        // Comes first because the calls below append; a group missing from the response adds no
        // rows.
        leaderboard.Reset();
        (leaderboard.heroPosition, leaderboard.heroRating) = (response.myRank, response.myPoints);
        leaderboard.topPlayersLocalGroup.AddRange(response.topPlayersLocalGroup?.ConvertAll(toRow) ?? []);
        leaderboard.topPlayersTopGroup.AddRange(response.topPlayersTopGroup?.ConvertAll(toRow) ?? []);
        leaderboard.localPlayers.AddRange(response.local?.ConvertAll(toRow) ?? []);
    }

    /// <summary>
    /// Leaves visualPosition unset, so a caller that shows a rank has to fill it in.
    /// </summary>
    internal static PvpLeaderboardPlayerDto ToRowWithoutVisualPosition(PvpLeaderboardResponsePlayerDto player, string? myUserId) => new()
    {
        userId = player.userId, displayName = player.displayName, rating = player.rating, position = player.position, isPlayer = player.userId == myUserId,
        avatar = player.CreateAvatarData(), tiebreaker = player.tiebreaker,
    };
}
