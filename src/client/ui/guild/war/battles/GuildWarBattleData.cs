using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The data of an attack on a line-up in a war zone.</summary>
/// <param name="SlotIndex">The index of the line-up within the part of the zone.</param>
/// <param name="Enemies">The enemies in the order of the line-up. Earlier attacks may have wounded or killed some.</param>
/// <param name="RarityCap">The rarity at which the attackers are capped.</param>
/// <param name="EnemyPlayer">The defender; without a name after leaving the guild, and null for guards.</param>
public sealed record GuildWarBattleData(
    string WarZoneId, int ZonePartIndex, int SlotIndex, string GuildWarId, List<UnitModelWithHealth> Enemies, UnitModelWithHealth? MachineOfWarEnemy, string BoardId, int SpawnPointsSet,
    Rarity RarityCap, EnvironmentAbilities EnvironmentAbilities, List<GuildWarBuff> Buffs, GuildMemberDto? EnemyPlayer);

/// <summary>An ability that helps the defenders of a zone.</summary>
public sealed record GuildWarBuff(TriggeredAbilityType Ability, int StackAmount);
