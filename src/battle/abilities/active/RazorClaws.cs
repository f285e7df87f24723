/*
 * Passes one pool of damage along a chain that starts at the target and goes on among the enemies
 * next to the caster. Two variables made anew for each use carry the state: what is left in the
 * pool, and the damage of the current strike.
 */
namespace KalnBattle;

/// <summary>Hits the target past its armour. Damage beyond the target's health goes to the enemies next to the caster.</summary>
public sealed class RazorClawsAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int Damage(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public TargetsSelector AdjacentEnemies() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true) - DSL.Target;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var left = Damage(abilityState);
        var damage = DSL.GetMutable(0);
        // Must run before the strike, while the health is still whole. With 10 damage and a target
        // at 4 health, it is struck for 10 and 6 remain. A neighbour at 8 is then struck for 6,
        // which leaves 0, so nobody else is struck.
        var takeShare = DSL.Do(context =>
        {
            damage.Set(left);
            left -= Math.Min(left, context.Target.GetStat(StatType.Health, StatPart.Current));
        });
        var strike = DSL.AttackWithAttackDamage(DSL.Caster, DSL.ActiveTarget, damage, AbilityType, new AttackDamageBehaviourOptions { BypassArmor = true });
        Execute(
            DSL.ChainBehaviour(
                DSL.Target, _ => AdjacentEnemies(), DSL.Get(6),
                DSL.If(DSL.IsAlive(DSL.Caster), takeShare & DSL.If(DSL.AmountIsEqualOrGreater(damage, DSL.One), strike))),
            entities);
    }
}
