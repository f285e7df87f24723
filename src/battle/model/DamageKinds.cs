/*
 * Names the kinds and traits of damage. The numbers are set by hand and have gaps, 1 to 3 for
 * instance, so a value is not a position in the list, and the -1 members cannot index an array.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

public enum DamageType { Physical = 0, Magical = 1, Universal = 2 }

[JsonConverter(typeof(DefaultEnumJsonParser), DamageProfileType.None)]
public enum DamageProfileType
{
    None = -1,
    Physical = 0,
    Projectile = 1,
    Flame = 3,
    Hurlex = 4,
    Particle = 5,
    Acid = 6,
    Plasma = 7,
    Scorv = 8,
    Gauss = 10,
    Orvalic = 11,
    Psychic = 13,
    Power = 14,
    DirectDamage = 15,
    Energy = 16,
    Chain = 17,
    Blast = 18,
    HeavyRound = 19,
    Piercing = 20,
    Quon = 21,
    Bio = 22,
    Pulse = 23,
    Toxic = 24,
    Eviscerate = 25,
}

[JsonConverter(typeof(DefaultEnumJsonParser), DamageTrait.Unknown)]
public enum DamageTrait { Unknown = -1, NoBlocking = 0, OnFire = 1, HitsMultipleMembers = 2, QuonCannon = 3, OnToxic = 4, OnScorv = 5 }
