namespace KalnMeta;

/// <summary>A member of the guild who is in a battle against the guild boss.</summary>
/// <param name="Timestamp">When the battle began.</param>
public sealed record GuildBossFightingPlayerData(GuildBossSetId SetId, EncounterIndex EncounterIndex, string UserId, AvatarData AvatarData, DateTime Timestamp);

/// <summary>Damage that a member of the guild did at once.</summary>
public class GuildBossPlayerActivity
{
    public GuildBossPlayerActivityType Type;
    public SocialUser Player = new();
    public int Value;
    public DateTime? Time;
    public EncounterIndex EncounterIndex;
}

public static class GuildBossPlayerActivityTypeExtension
{
    public static GuildBossPlayerActivityType ToGuildBossPlayerActivityType(this GuildBossDamageType damageType) =>
        damageType == GuildBossDamageType.Bomb ? GuildBossPlayerActivityType.BombDamage : GuildBossPlayerActivityType.BattleDamage;
}

/// <summary>What a member of the guild did to one set.</summary>
public class GuildBossPlayerContributionSummary
{
    public SocialUser Player = new();
    public int BossDamage;
    public int CrystalDamage;
    /// <summary>Without bombs.</summary>
    public int AmountOfBattles;
}

/// <summary>One time that a guild fought a set: it can come again in a later loop of the same season.</summary>
public sealed record GuildBossSetKey(int season, TierIndex tierIndex, SetIndex setIndex, int loopIndex);
