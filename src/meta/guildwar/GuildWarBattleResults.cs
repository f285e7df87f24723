namespace KalnMeta;

public record WarZoneEliminationScore(int score);
public record LineupEliminationScore(int score, int attempt, int lostUnits);
public record EnemyEliminationScore(int score, int enemiesKilled);
public record FirstLineupEliminationScore(int score);

/// <summary>The score of one battle of a guild war. Parts that gave nothing are absent.</summary>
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

/// <summary>All that a battle of the war can earn.</summary>
public record GuildWarPossibleScoreBreakDown(
    EnemyEliminationScore OneUnitKilled, LineupEliminationScore LineupEliminationScore1, LineupEliminationScore LineupEliminationScore2,
    LineupEliminationScore LineupEliminationScore3, LineupEliminationScore LineupEliminationScore4, LineupEliminationScore LineupEliminationScore5,
    LineupEliminationScore LineupEliminationScore6, WarZoneEliminationScore MinWarZoneScore, WarZoneEliminationScore MaxWarZoneScore,
    FirstLineupEliminationScore FirstLineupEliminationScore)
{
    /// <summary>Stands in while the rules of the war are not known.</summary>
    public static GuildWarPossibleScoreBreakDown Unknown()
    {
        static LineupEliminationScore Lineup() => new(1, 1, 0);
        return new(new(-1, 0), Lineup(), Lineup(), Lineup(), Lineup(), Lineup(), Lineup(), new(-1), new(-1), new(-1));
    }
}

/// <summary>How an attack weakened a defender for those that follow.</summary>
public record AttemptDebuffUnitInfo(
    UnitModelWithHealth? Unit, int MaxHealthBeforeDebuff, int MaxHealthAfterDebuff, int HealthWhenBattleEnded, int HealthAfterDebuff);

/// <param name="units">The defenders by slot.</param>
public record AttemptDebuffInfo(int AttemptDebuffCounter, int DebuffPercentage, List<AttemptDebuffUnitInfo> units);

/// <summary>What came of the player's own attack.</summary>
public record CompleteGuildWarsBattleGameEventResult(
    bool Success, GuildWarBattleScoreBreakdown ScoreBreakdown, GuildWarCurrencyBreakdown CurrencyBreakdown, AttemptDebuffInfo? AttemptDebuffInfo);

/// <summary>What a line-up that defends is worth.</summary>
/// <param name="lineupElimination">0 once it fell, as is <paramref name="killUnits"/>.</param>
/// <param name="totalEarned">Whether it fell or not.</param>
public readonly record struct ScoreLeftForWarZoneSlot(int lineupElimination, int killUnits, int totalEarned, int unitsLeft)
{
    public int TotalScoreLeft() => lineupElimination + killUnits;
}

/// <summary>Whether the player may attack. Callers look at the class.</summary>
public interface ICanStartGuildWarsBattle;

public sealed class YesCanStartGuildWarsBattle : ICanStartGuildWarsBattle;
public sealed class NotEnoughTokensCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;

/// <summary>Every hero has fought in this war.</summary>
public sealed class AllUnitsExhaustedCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;

/// <summary>There is no war, or it ends too soon.</summary>
public sealed class OutOfTimeCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;
public sealed class NotEnlistedCannotStartGuildWarsBattle : ICanStartGuildWarsBattle;

/// <summary>Somebody is attacking the same line-up.</summary>
public sealed class ActiveEncounterCannotStartGuildWarsBattle(GuildMemberDto? attackingGuildMember) : ICanStartGuildWarsBattle
{
    /// <summary>None when it is not known who.</summary>
    public readonly GuildMemberDto? AttackingGuildMember = attackingGuildMember;
}

/// <summary>How the player's guild stands in the war.</summary>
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
    /// <summary>How long ago.</summary>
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
