/*
 * Fixes the damage and the number of crows from the config and the caster's modifications, then
 * sends the crows one by one. Each is executed before the next chooses, so later crows see the
 * losses caused by earlier ones.
 */
namespace KalnBattle;

/// <summary>Sends crows at enemies anywhere on the board, summoned ones first. Each crow damages the armour of its target.</summary>
public sealed class MurderOfCrowsAbility() : AActiveAbility(
    new(true, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = DSL.Get(Config.GetVariableForLevel(Var.dmg, abilityState) + entities.Caster.GetAbilityStatModification(Var.extraDmg));
        int crows = Config.GetNumberConstant(Const.nrOfProjectiles) + entities.Caster.GetAbilityStatModification(Const.nrOfProjectiles);
        for (; crows > 0; crows--)
        {
            var candidates = DSL.Randomize(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()));
            var preferred = DSL.Randomize(DSL.UnitsWithTrait(candidates, UnitTrait.Summon));
            // Summoned units stand in front, so another enemy is taken only when no summoned one
            // is left.
            Execute(HitWithAbility(DSL.First(preferred + candidates, 1), damage, DamageType.Physical, new() { ArmorFirst = true }), entities);
        }
    }
}
