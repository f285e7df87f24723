/*
 * Answers rule questions about class match-ups, affinity clashes and armour piercing from fixed
 * tables and arithmetic, without changing any state. Two of the tables are indexed by an enum's
 * numeric value, so the order of their entries must follow that enum. For armour, GetPiercingRatio
 * yields a percentage from 0 to 100, the form in which GetDamageWithPiercing takes its ratio.
 */
using KalnCore;

namespace KalnBattle;

public static partial class StaticBattleRules
{
    public static class Class
    {
        private static readonly UnitClass[] _strongAgainst = [UnitClass.ROG, UnitClass.MAG, UnitClass.WAR];

        /// <summary>
        /// OBJ and NONE are answered before the lookup because the table has just three slots; any
        /// other class needs a value from 0 to 2, or the index throws.
        /// </summary>
        public static UnitClass? StrongAgainst(UnitClass unitClass) =>
            unitClass is UnitClass.OBJ or UnitClass.NONE ? null : _strongAgainst[(int)unitClass];
    }

    public static class Affinity
    {
        // For each affinity: itself, its two neighbours and the two that oppose it.
        private static readonly UnitAffinity[][] _relations =
        [
            [UnitAffinity.Green, UnitAffinity.Red, UnitAffinity.White, UnitAffinity.Black, UnitAffinity.Blue],
            [UnitAffinity.Blue, UnitAffinity.White, UnitAffinity.Black, UnitAffinity.Green, UnitAffinity.Red],
            [UnitAffinity.White, UnitAffinity.Green, UnitAffinity.Blue, UnitAffinity.Red, UnitAffinity.Black],
            [UnitAffinity.Black, UnitAffinity.Blue, UnitAffinity.Red, UnitAffinity.White, UnitAffinity.Green],
            [UnitAffinity.Red, UnitAffinity.Black, UnitAffinity.Green, UnitAffinity.Blue, UnitAffinity.White],
        ];

        /// <summary>
        /// A row's first entry names its affinity, and the row's position must equal that
        /// affinity's enum value. Entries 3 and 4 are the opposing pair: Green opposes Black and
        /// Blue, and both of their rows name Green in turn. All rows mirror each other this way, so
        /// the argument order does not matter.
        /// </summary>
        public static bool IsOpposing(UnitAffinity unitAffinity, UnitAffinity otherAffinity)
        {
            if (unitAffinity == UnitAffinity.None || otherAffinity == UnitAffinity.None) return false;
            UnitAffinity[] relations = _relations[(int)unitAffinity];
            return otherAffinity == relations[3] || otherAffinity == relations[4];
        }
    }

    public static class Damage
    {
        private static readonly List<ActiveAbilityType> _activeAbilityTypesThatIgnoreTrenchReduction = [ActiveAbilityType.Klunkbomb];

        /// <summary>The percentage of an attack that a unit's armour cannot block.</summary>
        public static int GetPiercingRatio(DamageProfile damageProfile, ICollection<UnitTrait> unitTraits)
        {
            int ratio = damageProfile.PiercingDamageRatio;
            if (damageProfile.HasTrait(KalnBattle.DamageTrait.QuonCannon)
                && (unitTraits.Contains(UnitTrait.HeavyWeapon) || unitTraits.Contains(UnitTrait.Emplacement)))
            {
                // Added once, even when the unit has both traits.
                ratio += DamageTrait.QUON_CANNON_PIERCING_BONUS;
            }
            // A profile ratio of 70 plus the bonus of 50 gives 120, which is cut to 100 so that
            // the piercing share cannot exceed the attack.
            return Math.Clamp(ratio, 0, 100);
        }

        /// <summary>The damage that passes fixed armour: what exceeds it, or the piercing share when that is more.</summary>
        public static Fix64 GetDamageWithPiercing(Fix64 damage, int piercingRatio, int fixedArmor) =>
            Fix64.Max(Fix64.Max(damage - fixedArmor, 0), damage * ((Fix64)piercingRatio / 100));

        public static bool IgnoreTrenchReduction(ActiveAbilityType type) => _activeAbilityTypesThatIgnoreTrenchReduction.Contains(type);
    }

    public static class DamageTrait
    {
        /// <summary>The bonus to the piercing ratio, in percentage points.</summary>
        public const int QUON_CANNON_PIERCING_BONUS = 50;

        /// <summary>
        /// Callers get a fresh copy, so editing their list leaves this one unchanged.
        /// </summary>
        private static readonly List<TriggeredAbilityType> _damageTraitsThatAreTriggeredAbilities =
        [
            TriggeredAbilityType.OnFireDamageAbility, TriggeredAbilityType.OnToxicDamageAbility, TriggeredAbilityType.OnOnScorvDamageAbility,
        ];

        /// <summary>The environment abilities that carry out the damage traits.</summary>
        public static List<TriggeredAbilityType> GetDamageTraitAbilities() => [.. _damageTraitsThatAreTriggeredAbilities];
    }
}
