namespace KalnBattle;

/// <summary>Freezes the tiles around the target, and strikes all enemies on ice anywhere on the board. Flying ones are stunned.</summary>
public sealed class StormcallerAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.AllowSteppableUnit), AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetAddIceTiles() => DSL.TargetTiles + DSL.AdjacentTiles(DSL.TargetTiles);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var struck = DSL.Cache(
            DSL.EntitiesOnTilesWithEffect(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()), EffectType.Ice), matchAbilityEntities: false);
        Execute(
            AddEffect(EffectType.Ice, GetAddIceTiles())
            + StrikeWithAbility(struck, MinMaxDamage(abilityState))
            + AddEffect(EffectType.Stunned, DSL.UnitsWithTrait(struck, UnitTrait.Flying), DSL.TurnsFromRounds(1)),
            entities);
    }
}
