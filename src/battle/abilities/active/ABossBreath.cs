namespace KalnBattle;

/// <summary>Hits all enemies in a cone in front of a boss's platform, and leaves an effect on the ground.</summary>
public abstract class ABossBreathAbility()
    : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public TargetsSelector ConeTiles() => DSL.TilesInConeShapeForBossPlatform();

    protected abstract EffectType TileEffectType();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var cone = DSL.Cache(ConeTiles());
        return Hit(DSL.Enemies(DSL.Caster, cone), DmgDamage(abilityState)) & DSL.AddEffect(TileEffectType(), AbilityStateReference, cone);
    }
}
