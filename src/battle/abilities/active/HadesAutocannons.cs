/*
 * Fires at the summons on the target's side, and raises the owner's critical damage around that
 * attack. GetAllTargets yields sorted tiles, which ExecuteBehaviour turns back into units.
 */
namespace KalnBattle;

/// <summary>Hits all summoned units near the target, with extra critical damage.</summary>
public sealed class HadesAutocannonsAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsSummon | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>The tiles of all targets, ordered from the side of the player whose turn it is.</summary>
    public TargetsSelector GetAllTargets()
    {
        // The center is included so that the target itself is among the candidates for the trait
        // filter.
        var around = DSL.SurroundingUnits(DSL.Target, Constant(Const.range), unique: true, includeCenter: true);
        var tiles = DSL.SortByRow(DSL.Tiles(DSL.UnitsWithTrait(DSL.Friends(DSL.Target, around), UnitTrait.Summon)));
        // The row order stands as sorted when Team1_Default is on turn, and is reversed otherwise.
        return DSL.If(DSL.AreEqual(DSL.CurrentPlayer(), DSL.Player(TeamId.Team1_Default)), tiles, DSL.SortReverse(tiles));
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The same amount is added and removed, so the removal must stay last or the bonus would
        // outlive the attack. A unit on two tiles counts once.
        Execute(
            ChangeCriticalDamage(ChangeStatMode.Add)
            + DSL.AttackWithAttackDamage(
                DSL.Owner, DSL.Units(GetAllTargets(), unique: true), GetDamage(abilityState, isPrediction: false), GetDamageProfile(), GetHits(),
                ActiveAbilityType.HadesAutocannons)
            + ChangeCriticalDamage(ChangeStatMode.Remove),
            entities);

        AbilityBehaviour ChangeCriticalDamage(ChangeStatMode mode) =>
            DSL.ChangeStat(DSL.Owner, new(StatType.CriticalDamage, StatPart.Current), mode, Variable(Var.extraCritDmg, abilityState));
    }
}
