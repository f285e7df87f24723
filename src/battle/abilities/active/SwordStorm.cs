namespace KalnBattle;

/// <summary>Strikes in two sweeps. Each goes from the target to an enemy next to it, and on to a third one next to that. The struck tiles turn dark.</summary>
public sealed class SwordStormAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        return Sweep() & Sweep();

        AbilityBehaviour Sweep()
        {
            var second = DSL.Cache(Neighbour(DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true)));
            var third = Neighbour(DSL.AdjacentEnemies(DSL.Caster, second, unique: true) - DSL.Target);
            return DSL.Group(StrikeInTheDark(DSL.Target) & StrikeInTheDark(second) & StrikeInTheDark(third), DSL.None(), GroupType.DamageChain);
        }

        TargetsSelector Neighbour(TargetsSelector enemies) => DSL.PickRandomly(enemies, 1);

        AbilityBehaviour StrikeInTheDark(TargetsSelector target) =>
            DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Tiles(target))
            & DSL.AttackWithAttackDamage(DSL.Caster, target, MinMaxDamage(abilityState), AbilityType);
    }
}
