namespace KalnMeta;

/// <summary>A member of the guild who is in a battle against the guild boss.</summary>
/// <param name="Timestamp">When the battle began.</param>
public sealed record GuildBossFightingPlayerData(GuildBossSetId SetId, EncounterIndex EncounterIndex, string UserId, AvatarData AvatarData, DateTime Timestamp);

/// <summary>Damage that a guild member did in one battle or with one bomb.</summary>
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

/// <summary>Everything that a guild member did to one set.</summary>
public class GuildBossPlayerContributionSummary
{
    public SocialUser Player = new();
    public int BossDamage;
    public int CrystalDamage;
    /// <summary>The number of battles, without bombs.</summary>
    public int AmountOfBattles;
}

/// <summary>One fight of a guild against a set, which can come again in a later round of the same season.</summary>
public sealed record GuildBossSetKey(int season, TierIndex tierIndex, SetIndex setIndex, int loopIndex);
