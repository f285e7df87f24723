using KalnCore;

namespace KalnMeta;

// All times are milliseconds; points in time count from 1970.

/// <summary>The time that a player has left for turns that take longer.</summary>
public class TimeBankData
{
    public string? userId;
    public long timeBankLeft;
}

/// <summary>Computes how much time a turn has left. The time for the turn runs first, then the time bank.</summary>
public static class TurnTimerCalculator
{
    public static long MillisUntilTimeBank(long timeNow, long playerTurnMillis, long turnStartedAtMillis) =>
        Math.Max(turnStartedAtMillis + playerTurnMillis - timeNow, 0);

    public static bool UsingTimeBank(long timeNow, long playerTurnMillis, long turnStartedAtMillis) =>
        MillisUntilTimeBank(timeNow, playerTurnMillis, turnStartedAtMillis) < 1;

    public static long TotalMillisLeft(long timeNow, long playerTurnMillis, long playerTimeBankLeftMillis, long turnStartedAtMillis) =>
        Math.Max(turnStartedAtMillis + playerTurnMillis + playerTimeBankLeftMillis - timeNow, 0);

    public static long TimeBankMillisLeft(long timeNow, long playerTurnMillis, long playerTimeBankLeftMillis, long turnStartedAtMillis) =>
        UsingTimeBank(timeNow, playerTurnMillis, turnStartedAtMillis)
            ? TotalMillisLeft(timeNow, playerTurnMillis, playerTimeBankLeftMillis, turnStartedAtMillis)
            : playerTimeBankLeftMillis;
}

/// <summary>The time of one turn.</summary>
public class TurnTimer(long turnStartedAtMillis, long playerTurnMillis, long playerTimeBankLeftMillis)
{
    public bool UsingTimeBank(long timeNow) => TurnTimerCalculator.UsingTimeBank(timeNow, playerTurnMillis, turnStartedAtMillis);
    public long TotalMillisLeft(long timeNow) =>
        TurnTimerCalculator.TotalMillisLeft(timeNow, playerTurnMillis, playerTimeBankLeftMillis, turnStartedAtMillis);
    public long TimeBankMillisLeft(long timeNow) =>
        TurnTimerCalculator.TimeBankMillisLeft(timeNow, playerTurnMillis, playerTimeBankLeftMillis, turnStartedAtMillis);
}

/// <summary>The clock by which the turns of a match run on this device. It has to be read in each frame.</summary>
/// <param name="isServiceWithinGame">Whether the match service stands still together with the game. That time belongs to no turn.</param>
public sealed class TurnClock(bool isServiceWithinGame)
{
    private long _readAt = TimeManager.Steady.Millis, _stoodStill;
    private (long Since, long Millis) _lastStandstill;

    public long ReadMillis()
    {
        var now = TimeManager.Steady.Millis;
        if (isServiceWithinGame && now - _readAt - MemoryMatchService.LongestStep is > 0 and var still) (_lastStandstill, _stoodStill) = ((_readAt, still), _stoodStill + still);
        _readAt = now;
        return now - _stoodStill;
    }

    /// <summary>Converts a recent time of <see cref="TimeManager.Steady"/>.</summary>
    public long Convert(long millis) => millis - _stoodStill + (millis <= _lastStandstill.Since ? _lastStandstill.Millis : 0);
}

/// <summary>A turn as the display counts it down.</summary>
/// <param name="timeBankMillis">The full time of the bank.</param>
/// <param name="timeBankLeftMillis">The time that the bank has left when the turn begins.</param>
/// <param name="turnStartedAt">The start of the turn by the clock.</param>
/// <param name="clock">Null for <see cref="TimeManager.Steady"/>.</param>
public readonly struct TurnTimerModel(bool isMe, long turnTimeMillis, long timeBankMillis, long timeBankLeftMillis, DateTime turnStartedAt, TurnClock? clock = null)
{
    public readonly long turnTimeMillis = turnTimeMillis, timeBankMillis = timeBankMillis, timeBankLeftMillis = timeBankLeftMillis;
    public readonly DateTime turnStartedAt = turnStartedAt;
    public readonly bool isMe = isMe;

    public long GetTurnTimeRemaining() => TurnTimerCalculator.MillisUntilTimeBank(Now, turnTimeMillis, turnStartedAt.ToMillisSince1970Long());
    public long GetBankTimeRemaining() => TurnTimerCalculator.TimeBankMillisLeft(Now, turnTimeMillis, timeBankLeftMillis, turnStartedAt.ToMillisSince1970Long());

    private long Now => clock?.ReadMillis() ?? TimeManager.Steady.Millis;
}

public class PlayerTurnState
{
    public string userId = "";
    public long turnStartedAtMillis;
    /// <summary>Null while the turn goes on.</summary>
    public long? turnEndedAtMillis;
}

/// <summary>The turns of a match so far.</summary>
public class PlayerTurnStates
{
    public readonly List<PlayerTurnState> playerTurnStates = [];

    public void StartTurn(string userId, long turnStartedAtMillis) =>
        playerTurnStates.Add(new() { userId = userId, turnStartedAtMillis = turnStartedAtMillis });

    public PlayerTurnState EndTurn(long turnEndedAtMillis)
    {
        playerTurnStates[^1].turnEndedAtMillis = turnEndedAtMillis;
        return playerTurnStates[^1];
    }

    public long GetLastTurnEndedAt(long millisSpent) => playerTurnStates[^1].turnStartedAtMillis + millisSpent;
}
