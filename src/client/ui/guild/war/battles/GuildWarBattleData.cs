using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>An attack on one line-up of a war zone.</summary>
/// <param name="SlotIndex">The line-up within the part of the zone.</param>
/// <param name="Enemies">In the order of the line-up; earlier attacks may have left them wounded or dead.</param>
/// <param name="RarityCap">No attacker counts for more.</param>
/// <param name="EnemyPlayer">Who holds the part of the zone, without a name where they have left the guild. None for guards.</param>
public sealed record GuildWarBattleData(
    string WarZoneId, int ZonePartIndex, int SlotIndex, string GuildWarId, List<UnitModelWithHealth> Enemies, UnitModelWithHealth? MachineOfWarEnemy, string BoardId, int SpawnPointsSet,
    Rarity RarityCap, EnvironmentAbilities EnvironmentAbilities, List<GuildWarBuff> Buffs, GuildMemberDto? EnemyPlayer);

/// <summary>What helps the defenders of a zone.</summary>
public sealed record GuildWarBuff(TriggeredAbilityType Ability, int StackAmount);
