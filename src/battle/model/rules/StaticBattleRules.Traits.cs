/*
 * Links the traits of units to the abilities and effects that carry them out, and decides which
 * traits screens show. Forward lookups go from a trait to its triggered ability, its active
 * ability or its effects. The reverse lookups search the same ability tables, so one entry serves
 * both directions. TriggeredAbility.IsPlayerUsable asks IsTriggeredAbilityFromTrait, which keeps
 * an ability that comes from a trait from being shown a second time as an ability.
 */
using KalnCore;

namespace KalnBattle;

public static partial class StaticBattleRules
{
    /// <summary>
    /// No trait is in both ability tables, so a trait leads to a triggered ability, an active
    /// ability or neither.
    /// </summary>
    public static class Trait
    {
        /// <summary>
        /// Keep each ability to one trait, because GetTraitForTriggeredAbility returns the first
        /// that has it. An entry here also hides the ability from players: Parry is shown as a
        /// trait and not as an ability.
        /// </summary>
        private static readonly OrderedDictionary<UnitTrait, TriggeredAbilityType> _traitsThatAreTriggeredAbilities = new()
        {
            [UnitTrait.Polearm] = TriggeredAbilityType.PolearmAbility,
            [UnitTrait.Dragon] = TriggeredAbilityType.Dragon,
            [UnitTrait.Drunk] = TriggeredAbilityType.Drunk,
            [UnitTrait.FatalLandingTrait] = TriggeredAbilityType.FatalLandingAbility,
            [UnitTrait.Kaln_Conceal] = TriggeredAbilityType.Kaln_ConcealAbility,
            [UnitTrait.Sturdy] = TriggeredAbilityType.SturdyAbility,
            [UnitTrait.Looter] = TriggeredAbilityType.LooterAbility,
            [UnitTrait.Eager] = TriggeredAbilityType.EagerAbility,
            [UnitTrait.FearOfDeath] = TriggeredAbilityType.FearOfDeathAbility,
            [UnitTrait.LifeBond] = TriggeredAbilityType.LifeBondAbility,
            [UnitTrait.BurnedByLight] = TriggeredAbilityType.BurnedByLightAbility,
            [UnitTrait.Terrifying] = TriggeredAbilityType.TerrifyingAbility,
            [UnitTrait.NightVision] = TriggeredAbilityType.NightVisionAbility,
            [UnitTrait.Mossvek] = TriggeredAbilityType.MossvekAbility,
            [UnitTrait.MagicResistance] = TriggeredAbilityType.MagicResistanceAbility,
            [UnitTrait.MendingMetal] = TriggeredAbilityType.MendingMetalRepair,
            [UnitTrait.Emplacement] = TriggeredAbilityType.Emplacement,
            [UnitTrait.Overwatch] = TriggeredAbilityType.OverwatchAutoAttack,
            [UnitTrait.Thessik] = TriggeredAbilityType.ThessikExtraAttack,
            [UnitTrait.ActOfFaith] = TriggeredAbilityType.ActOfFaithAbility,
            [UnitTrait.Explodes] = TriggeredAbilityType.Explodes,
            [UnitTrait.Swarm] = TriggeredAbilityType.Swarm,
            [UnitTrait.FinalJustice] = TriggeredAbilityType.FinalJustice,
            [UnitTrait.BattleFatigue] = TriggeredAbilityType.BattleFatigue,
            [UnitTrait.BigTarget] = TriggeredAbilityType.BigTarget,
            [UnitTrait.DeathToTheFalseSovereign] = TriggeredAbilityType.DeathToTheFalseSovereign,
            [UnitTrait.Daemon] = TriggeredAbilityType.Daemon,
            [UnitTrait.TeleportStrike] = TriggeredAbilityType.TeleportStrike,
            [UnitTrait.InstinctiveBehaviour] = TriggeredAbilityType.InstinctiveBehaviour,
            [UnitTrait.SuppressiveFire] = TriggeredAbilityType.SuppressiveFire,
            [UnitTrait.Infiltrate] = TriggeredAbilityType.Infiltrate_AddEffect,
            [UnitTrait.Synapse] = TriggeredAbilityType.Synapse_AddEffect,
            [UnitTrait.ShadowInTheVoid] = TriggeredAbilityType.ShadowInTheVoid_AddEffect,
            [UnitTrait.ContagionsOfOshpel] = TriggeredAbilityType.ContagionsOfOshpel_AddEffect,
            [UnitTrait.PutridExplosion] = TriggeredAbilityType.PutridExplosion_Ability,
            [UnitTrait.Parry] = TriggeredAbilityType.Parry,
            [UnitTrait.BeastRuckla] = TriggeredAbilityType.BeastRuckla,
            [UnitTrait.Diminutive] = TriggeredAbilityType.Diminutive,
            [UnitTrait.Pokka] = TriggeredAbilityType.Pokka,
            [UnitTrait.CloseCombatWeakness] = TriggeredAbilityType.CloseCombatWeakness,
            [UnitTrait.Camouflage] = TriggeredAbilityType.Brem_Camouflage,
            [UnitTrait.NetworkedTargeting] = TriggeredAbilityType.NetworkedTargeting,
            [UnitTrait.BulwarkArmour] = TriggeredAbilityType.BulwarkArmour,
            [UnitTrait.ZudedoRuDava] = TriggeredAbilityType.ZudedoRuDava,
            [UnitTrait.RapidAssault] = TriggeredAbilityType.RapidAssault,
            [UnitTrait.CrushingStrike] = TriggeredAbilityType.CrushingStrike,
            [UnitTrait.BlessingsOfVarnak] = TriggeredAbilityType.BlessingsOfVarnak,
            [UnitTrait.GetStuckIn] = TriggeredAbilityType.GetStuckIn,
            [UnitTrait.BossAdjutant_Old] = TriggeredAbilityType.BossAdjutant_Old,
            [UnitTrait.Ambush] = TriggeredAbilityType.Ambush,
        };

        /// <summary>
        /// Works in both directions: Healer gives Heal, and GetTraitForActiveAbility turns Heal
        /// back into Healer. These abilities are not part of _triggeredAbilitiesOfTraits, which
        /// covers the triggered ones.
        /// </summary>
        private static readonly OrderedDictionary<UnitTrait, ActiveAbilityType> _traitsThatAreActiveAbilities = new()
        {
            [UnitTrait.Healer] = ActiveAbilityType.Heal,
            [UnitTrait.Mechanic] = ActiveAbilityType.Repair,
            [UnitTrait.Erratic] = ActiveAbilityType.RandomAttack,
        };

        /// <summary>
        /// Affects display only. Clone is hidden, for example, but still adds its effect through
        /// _traitsThatAddEffects.
        /// </summary>
        private static readonly HashSet<UnitTrait> _notPlayerFacingTraits =
        [
            UnitTrait.Hero, UnitTrait.Harmless, UnitTrait.UNKNOWN, UnitTrait.Dominion, UnitTrait.Tharix, UnitTrait.NPC, UnitTrait.Boss,
            UnitTrait.Chaos, UnitTrait.NonAttacking, UnitTrait.Invincible, UnitTrait.Stationary, UnitTrait.MachineOfWar, UnitTrait.PermaDeath,
            UnitTrait.Clone, UnitTrait.Decoy,
        ];

        /// <summary>
        /// Lists the exceptions, so a new trait counts as inherited by clones unless it is added
        /// here.
        /// </summary>
        private static readonly HashSet<UnitTrait> _traitsNotInheritedWhenCloned = [UnitTrait.TeleportStrike, UnitTrait.Summon];

        /// <summary>
        /// The key hides the values when a unit has both, and not the other way round. A unit with
        /// Vehicle and Mechanical shows Vehicle alone.
        /// </summary>
        private static readonly Dictionary<UnitTrait, HashSet<UnitTrait>> _traitsThatHideOtherTraits = new()
        {
            [UnitTrait.MendingMetal] = [UnitTrait.Mechanical],
            [UnitTrait.Vehicle] = [UnitTrait.Mechanical],
        };

        /// <summary>
        /// One trait can bring several effects, as MartialShurrin does with a bonus and a
        /// reduction. GetEffectToBeAddedToOwnerForTrait returns these sets themselves, so callers
        /// must not change them.
        /// </summary>
        private static readonly Dictionary<UnitTrait, OrderedSet<EffectType>> _traitsThatAddEffects = new()
        {
            [UnitTrait.Clone] = [EffectType.Clone],
            [UnitTrait.HeavyWeapon] = [EffectType.HeavyWeapon_ExtraDmg],
            [UnitTrait.MartialShurrin] = [EffectType.MartialShurrin_DmgBonus, EffectType.MartialShurrin_DmgReduction],
        };

        /// <summary>
        /// Must stay below _traitsThatAreTriggeredAbilities, because static fields are initialized
        /// in the order of the text. Above it, the dictionary would still be null and the class
        /// would fail to initialize.
        /// </summary>
        private static readonly HashSet<TriggeredAbilityType> _triggeredAbilitiesOfTraits = [.. _traitsThatAreTriggeredAbilities.Values];

        /// <summary>Whether screens show the trait.</summary>
        public static bool IsPlayerFacing(UnitTrait trait) =>
            !_notPlayerFacingTraits.Contains(trait) && !trait.ToString().StartsWith("unused", StringComparison.OrdinalIgnoreCase);

        /// <summary>
        /// The other traits may include the trait itself, since none hides itself. A trait can hide
        /// another even when it is not shown either.
        /// </summary>
        public static bool IsPlayerFacing(UnitTrait trait, IEnumerable<UnitTrait> otherTraitsOnUnit) =>
            IsPlayerFacing(trait) && !otherTraitsOnUnit.Any(other => HidesTrait(other, trait));

        /// <summary>
        /// The order of the arguments matters: Vehicle hides Mechanical, but Mechanical does not
        /// hide Vehicle.
        /// </summary>
        public static bool HidesTrait(UnitTrait mainTrait, UnitTrait hiddenTrait) =>
            _traitsThatHideOtherTraits.TryGetValue(mainTrait, out var hidden) && hidden.Contains(hiddenTrait);

        /// <summary>
        /// Among the traits with a triggered ability, TeleportStrike is the only one for which this
        /// is true.
        /// </summary>
        public static bool IsNotInheritedWhenCloned(UnitTrait trait) => _traitsNotInheritedWhenCloned.Contains(trait);

        /// <summary>The active ability that the trait gives to its unit; null for most traits.</summary>
        public static ActiveAbilityType? GetActiveAbility(UnitTrait trait) => _traitsThatAreActiveAbilities.TryGetValue(trait, out var type) ? type : null;

        /// <inheritdoc cref="GetActiveAbility"/>
        public static TriggeredAbilityType? GetTriggeredAbility(UnitTrait trait) =>
            _traitsThatAreTriggeredAbilities.TryGetValue(trait, out var type) ? type : null;

        /// <summary>
        /// Reverse of GetActiveAbility. Null means that no trait grants the ability, as for
        /// MechRepair.
        /// </summary>
        public static UnitTrait? GetTraitForActiveAbility(ActiveAbilityType type)
        {
            foreach (var (trait, ability) in _traitsThatAreActiveAbilities)
                if (ability == type) return trait;
            return null;
        }

        /// <summary>
        /// Goes through the entries in turn and stops at the first match. Where a yes or no is
        /// enough, IsTriggeredAbilityFromTrait answers from a set without the search.
        /// </summary>
        public static UnitTrait? GetTraitForTriggeredAbility(TriggeredAbilityType type)
        {
            foreach (var (trait, ability) in _traitsThatAreTriggeredAbilities)
                if (ability == type) return trait;
            return null;
        }

        /// <summary>
        /// True for Explodes, which a trait grants, and false for HostOfPlagues, which is in no
        /// entry.
        /// </summary>
        public static bool IsTriggeredAbilityFromTrait(TriggeredAbilityType type) => _triggeredAbilitiesOfTraits.Contains(type);

        /// <summary>The effects that the trait gives to its unit; null for most traits.</summary>
        public static OrderedSet<EffectType>? GetEffectToBeAddedToOwnerForTrait(UnitTrait trait) => _traitsThatAddEffects.GetValueOrDefault(trait);
    }
}
