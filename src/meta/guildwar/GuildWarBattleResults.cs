namespace KalnMeta;

public record WarZoneEliminationScore(int score);
public record LineupEliminationScore(int score, int attempt, int lostUnits);
public record EnemyEliminationScore(int score, int enemiesKilled);
public record FirstLineupEliminationScore(int score);

/// <summary>The score for one battle of a guild war. Parts without points are null.</summary>
public record GuildWarBattleScoreBreakdown(
    int scoreGained, WarZoneEliminationScore? warZoneEliminationScore = null, LineupEliminationScore? lineupEliminationScore = null,
    EnemyEliminationScore? enemyEliminationScore = null, FirstLineupEliminationScore? firstLineupEliminationScore = null)
{
    public GuildWarBattleScoreBreakdown() : this(0) { }

    public GuildWarBattleScoreBreakdown(GuildWarBattleScoreBreakdownDto? scores) : this(
        scores?.score ?? 0,
        scores?.warZoneElimination is { } zone ? new(zone.score) : null,
        scores?.lineupElimination is { } lineup ? new(lineup.score, lineup.attempt, lineup.unitsLost) : null,
        scores?.enemyElimination is { } enemies ? new(enemies.score, enemies.enemiesKilled) : null,
        scores?.firstLineupElimination is { } first ? new(first.score) : null) { }
}

public record EnemyEliminationCurrency(int amount, int enemiesKilled);

public record GuildWarCurrencyBreakdown(int amount, EnemyEliminationCurrency? enemyElimination = null, int participationAmount = 0)
{
    public GuildWarCurrencyBreakdown() : this(0) { }

    public GuildWarCurrencyBreakdown(GuildWarCurrencyBreakdownDto? currency) : this(
        currency?.amount ?? 0, currency?.enemyElimination is { } enemies ? new(enemies.amount, enemies.enemiesKilled) : null, currency?.participationAmount ?? 0) { }
}

/// <summary>All points that a battle of the war can give.</summary>
public record GuildWarPossibleScoreBreakDown(
    EnemyEliminationScore OneUnitKilled, LineupEliminationScore LineupEliminationScore1, LineupEliminationScore LineupEliminationScore2,
    LineupEliminationScore LineupEliminationScore3, LineupEliminationScore LineupEliminationScore4, LineupEliminationScore LineupEliminationScore5,
    LineupEliminationScore LineupEliminationScore6, WarZoneEliminationScore MinWarZoneScore, WarZoneEliminationScore MaxWarZoneScore,
    FirstLineupEliminationScore FirstLineupEliminationScore)
{
    /// <summary>Stands in while the rules of the war are unknown.</summary>
    public static GuildWarPossibleScoreBreakDown Unknown()
    {
        static LineupEliminationScore Lineup() => new(1, 1, 0);
        return new(new(-1, 0), Lineup(), Lineup(), Lineup(), Lineup(), Lineup(), Lineup(), new(-1), new(-1), new(-1));
    }
}

/// <summary>How an attack has weakened a defender for later ones.</summary>
public record AttemptDebuffUnitInfo(
    UnitModelWithHealth? Unit, int MaxHealthBeforeDebuff, int MaxHealthAfterDebuff, int HealthWhenBattleEnded, int HealthAfterDebuff);

/// <param name="units">The defenders, one for each place.</param>
public record AttemptDebuffInfo(int AttemptDebuffCounter, int DebuffPercentage, List<AttemptDebuffUnitInfo> units);

/// <summary>The result of the player's own attack.</summary>
public record CompleteGuildWarsBattleGameEventResult(
    bool Success, GuildWarBattleScoreBreakdown ScoreBreakdown, GuildWarCurrencyBreakdown CurrencyBreakdown, AttemptDebuffInfo? AttemptDebuffInfo);

/// <summary>The points that can still be won from a defending line-up.</summary>
/// <param name="lineupElimination">The points for defeating the whole line-up; 0 once the line-up has fallen, and so is <paramref name="killUnits"/>.</param>
/// <param name="totalEarned">The points that the line-up has given so far.</param>
public readonly record struct ScoreLeftForWarZoneSlot(int lineupElimination, int killUnits, int totalEarned, int unitsLeft)
{
    public int TotalScoreLeft() => lineupElimination + killUnits;
}

/// <summary>Whether the player may attack. Callers look at the class of the answer.</summary>
public interface ICanStartGuildWarsBattle;

public sealed class YesCanStartGuildWarsBattle : ICanStartGuildWarsBattle;
public sealed class NotEnoughTokensCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;

/// <summary>All of the player's heroes have fought in this war.</summary>
public sealed class AllUnitsExhaustedCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;

/// <summary>There is no war, or it ends too soon for a battle.</summary>
public sealed class OutOfTimeCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;
public sealed class NotEnlistedCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;

/// <summary>Another player is attacking the same line-up.</summary>
public sealed class ActiveEncounterCannotStartGuildWarsBattle(GuildMemberDto? attackingGuildMember) : ICanStartGuildWarsBattle
{
    /// <summary>The attacker; null when it is unknown.</summary>
    public readonly GuildMemberDto? AttackingGuildMember = attackingGuildMember;
}

/// <summary>How the player's guild is doing in the war.</summary>
public class GuildWarStatus
{
    public List<GuildWarMemberStatus> Members = [];
    public int MaxAttemptsPerPlayer;
    public PowerRatioDto? FriendlyTeamPowerRatio;
    public PowerRatioDto? EnemyTeamPowerRatio;
}

public class GuildWarMemberStatus
{
    public string? UserId;
    public bool IsMe;
    public string? DisplayName;
    /// <summary>How long ago the member was active.</summary>
    public TimeSpan LastActivity;
    public int? TotalAttemptsLeft;
    public bool HasOptedIn;
    public int ClaimedPowerLevel;
    public int? ExhaustedUnits;
    public int? NonExhaustedUnits;
    public int? TotalUnits;
    public bool HasLeftWar;
    public AvatarData AvatarData;
    public GuildMemberRole Role;
    public int? Score;
}
