namespace KalnBattle;

/// <summary>Two sweeps, each from the target to an enemy beside it, and on to one beside that. All is dark where they pass.</summary>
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
