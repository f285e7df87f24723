/*
 * Decides whether objectives are met, either from the totals of a battle or unit by unit.
 * IsBattleObjectiveReached answers objectives about damage, summons and healing from the numbers
 * in the outcome, and hands those about the choice of units to IsUnitValidForBattleObjective,
 * which compares properties, weapons and abilities with the objective's text target. The methods
 * here are static and keep no state, so they work for a planned line-up as well as for a finished
 * battle.
 */
using System.Globalization;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Checks whether a battle or a line-up meets the objectives of an event.</summary>
public partial class ObjectivesBattleQuery
{
    /// <summary>The values of a battle that matter for objectives.</summary>
    public struct ObjectivesBattleOutcome
    {
        /// <summary>
        /// Must be set before an objective about units is checked, because a default struct leaves
        /// it null and the check calls TrueForAll on it.
        /// </summary>
        public List<IUnitModel> Units;
        public int Summons, TotalDamage, TotalHeal, TotalRepair;
    }

    /// <summary>
    /// In the default case one unsuitable unit is enough to miss the objective: with a Faction
    /// target, two matching units and one other give false. An empty unit list gives true, since
    /// TrueForAll finds nothing that fails.
    /// </summary>
    public static bool IsBattleObjectiveReached(BattleObjective battleObjective, ObjectivesBattleOutcome outcome) => battleObjective.ObjectiveType switch
    {
        BattleObjectiveType.NoDamageTakenByAnyHero => WasNoDamageTakenByAnyHero(outcome.TotalDamage),
        BattleObjectiveType.UseNoSummons => WasUseNoSummons(outcome.Summons),
        BattleObjectiveType.DoNoHealOrRepair => WasDoNoHealOrRepair(outcome.TotalHeal, outcome.TotalRepair),
        BattleObjectiveType.Acing => true,
        _ => outcome.Units.TrueForAll(unit => IsUnitValidForBattleObjective(battleObjective, unit)),
    };

    public static List<BattleObjective> GetReachedBattleObjectives(List<BattleObjective> objectives, ObjectivesBattleOutcome outcome) =>
        objectives.FindAll(objective => IsBattleObjectiveReached(objective, outcome));

    /// <summary>Whether the objective depends on the choice of units.</summary>
    public static bool IsBattleObjectiveAffectedByUnitsUsed(BattleObjective battleObjective) => battleObjective.ObjectiveType is not
        (BattleObjectiveType.NoDamageTakenByAnyHero or BattleObjectiveType.UseNoSummons or BattleObjectiveType.DoNoHealOrRepair or BattleObjectiveType.Acing);

    /// <summary>
    /// Gives false for the types that concern the whole battle, such as UseNoSummons.
    /// IsBattleObjectiveAffectedByUnitsUsed tells these apart, so that false isn't mistaken for an
    /// unsuitable unit.
    /// </summary>
    public static bool IsUnitValidForBattleObjective(BattleObjective battleObjective, IUnitModel unitModel)
    {
        // The Not types simply negate the check. A target that can't be parsed therefore makes
        // Trait false and NotTrait true for every unit.
        var target = battleObjective.ObjectiveTarget;
        return battleObjective.ObjectiveType switch
        {
            BattleObjectiveType.Trait => UnitHasTrait(unitModel.GetProperties(), target),
            BattleObjectiveType.NotTrait => !UnitHasTrait(unitModel.GetProperties(), target),
            BattleObjectiveType.Faction => UnitIsFromFaction(unitModel.GetProperties(), target),
            BattleObjectiveType.NotFaction => !UnitIsFromFaction(unitModel.GetProperties(), target),
            BattleObjectiveType.DamageType => UnitHasDamageType(unitModel, target),
            BattleObjectiveType.NotDamageType => !UnitHasDamageType(unitModel, target),
            BattleObjectiveType.MinHits => HasMinAmountOfHitsRangedFirstOrMelee(unitModel, target),
            BattleObjectiveType.MaxHits => HasMaxAmountOfHitsRangedFirstOrMelee(unitModel, target),
            BattleObjectiveType.HasRangedAttack => HasRangedAttack(unitModel),
            BattleObjectiveType.HasNoRangedAttack => !HasRangedAttack(unitModel),
            _ => false,
        };
    }

    public static bool WasNoDamageTakenByAnyHero(int totalDamage) => totalDamage == 0;
    public static bool WasUseNoSummons(int summons) => summons == 0;
    public static bool WasDoNoHealOrRepair(int totalHeal, int totalRepair) => totalHeal + totalRepair == 0;
    /// <summary>
    /// Compares with exact case, whereas traits and damage types are parsed without regard to case.
    /// A null or empty target matches no faction.
    /// </summary>
    public static bool UnitIsFromFaction(UnitProperties unitProperties, string? factionString) => !string.IsNullOrEmpty(factionString) && unitProperties.FactionId == factionString;
    public static bool UnitHasTrait(UnitProperties unitProperties, string? traitString) =>
        Enum.TryParse(traitString, ignoreCase: true, out UnitTrait trait) && unitProperties.Traits?.Contains(trait) == true;
    public static bool UnitHasDamageType(IUnitModel unitModel, string? damageTypeString) =>
        Enum.TryParse(damageTypeString, ignoreCase: true, out DamageProfileType damageType)
        && (UnitHasAttackWithDamageProfileType(unitModel, damageType) || UnitHasAbilityWithDamageProfileType(unitModel, damageType));
    /// <summary>
    /// The limit is inclusive here and in the maximum check, so a unit with 3 hits meets both for a
    /// target of "3". A target that isn't a whole number fails both, whatever the unit.
    /// </summary>
    public static bool HasMinAmountOfHitsRangedFirstOrMelee(IUnitModel unitModel, string? target) => Number(target) is { } least && GetAmountOfHitsRangedFirstOrMelee(unitModel) >= least;
    public static bool HasMaxAmountOfHitsRangedFirstOrMelee(IUnitModel unitModel, string? target) => Number(target) is { } most && GetAmountOfHitsRangedFirstOrMelee(unitModel) <= most;
    public static bool HasRangedAttack(IUnitModel unitModel) => Weapons(unitModel).Exists(weapon => weapon.IsRanged);
    public static bool UnitHasAttackWithDamageProfileType(IUnitModel unitModel, DamageProfileType damageType) => Weapons(unitModel).Exists(weapon => weapon.DamageProfileType == damageType);
    /// <summary>
    /// Locked abilities don't count, so the same unit can start to match a damage type once an
    /// ability is unlocked.
    /// </summary>
    public static bool UnitHasAbilityWithDamageProfileType(IUnitModel unitModel, DamageProfileType damageType) =>
        unitModel.GetAbilities()?.Exists(ability => !ability.IsLocked && AbilityHasDamageProfileType(unitModel, ability, damageType)) == true;
    public static bool AbilityHasDamageProfileType(IUnitModel unitModel, KalnMeta.UnitAbility ability, DamageProfileType damageType) =>
        (ability.IsPrimary ? unitModel.GetPrimaryAbilityConfig() : unitModel.GetSecondaryAbilityConfig())?.ContainsDamageProfile(damageType) == true;

    /// <summary>The number of hits with ranged weapons, or with melee weapons if the unit has no others.</summary>
    public static int GetAmountOfHitsRangedFirstOrMelee(IUnitModel unitModel)
    {
        var weapons = Weapons(unitModel);
        // One ranged weapon is enough to exclude all melee weapons. A unit with 2 ranged and 5
        // melee hits counts as 2; without the ranged weapon it counts as 5.
        var onlyRanged = weapons.Exists(weapon => weapon.IsRanged);
        // Max throws on an empty sequence of numbers, so DefaultIfEmpty supplies 0 for a unit
        // without weapons. Such a unit meets any maximum of 0 or more.
        return weapons.Where(weapon => !onlyRanged || weapon.IsRanged).Select(weapon => weapon.Hits).DefaultIfEmpty(0).Max();
    }

    private static List<WeaponProfile> Weapons(IUnitModel unitModel) => unitModel.GetStats().Weapons ?? [];
    private static int? Number(string? target) => int.TryParse(target, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}
