/*
 * Names the choices and states that guild-boss code passes around. The numbers are written out, so
 * members can be reordered without changing their values.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

public enum GuildBossDamageType { Battle = 0, Bomb = 1 }

public enum GuildBossEncounterType { Boss = 0, Crystal = 1 }

/// <summary>
/// The fallback handed to the converter is also the zero value, which a field of this type has
/// until it is set.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), GuildBossModifierType.unknown)]
public enum GuildBossModifierType
{
    unknown = 0,
    bossStatDecrease = 1,
    bossStatPctDecrease = 2,
    bossAbilityAllStatsPctDecrease = 3,
    bossAbilityConstantDecrease = 4,
    unitStatPctDecrease = 5,
    bossAbilityConstantIncrease = 6,
    unitAmountDecrease = 7,
    bossAbilityVariableDecrease = 8,
    bossAbilityVariableIncrease = 9,
    bossAbilityVariablePctDecrease = 10,
}

public enum GuildBossLogicState
{
    Unknown = 0,
    NoGuild = 1,
    InitialLoading = 2,
    SeasonRunning = 3,
    BossRewardPending = 4,
    LoadingAfterClaimingBossReward = 5,
    SeasonEnding = 6,
    SeasonRewardPending = 7,
    LoadingAfterClaimingSeasonReward = 8,
    NextSeasonDidNotStartYet = 9,
}

public enum CanStartBattle { Yes = 0, NoTokens = 1, Offline = 2 }

public enum CanDealBombDamage { Yes = 0, CooldownNotOver = 1, Offline = 2 }

/// <summary>
/// ToGuildBossPlayerActivityType maps every damage type except Bomb to BattleDamage, so a new kind
/// needs a change there as well.
/// </summary>
public enum GuildBossPlayerActivityType { BattleDamage = 0, BombDamage = 1 }
