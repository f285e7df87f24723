/*
 * Joins two groups of enemies, those on the target tile and those on the tiles around it, into one
 * strike that also pins. Both groups pass through the same IsWeakened trigger. The contaminated
 * tiles are drawn apart from the victims, so a unit can be pinned on a tile that gets no
 * contamination.
 */
namespace KalnBattle;

/// <summary>Contaminates an area. Enemies there that <see cref="EntropyCannonsAbility"/> could hit are hit and pinned.</summary>
public sealed class FestrangMortarAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public AbilityTrigger GetIsValidAdjacentEnemyTrigger() => EntropyCannonsAbility.IsWeakened(DSL, DSL.ActiveTarget);

    public TargetsSelector GetMainDamageTarget() =>
        DSL.Filter(DSL.Enemies(DSL.Caster, DSL.Units(DSL.Target, unique: true)), GetIsValidAdjacentEnemyTrigger());

    public TargetsSelector GetAdjacentEnemies() => DSL.Enemies(DSL.Caster, DSL.Units(DSL.AdjacentTiles(DSL.Target), unique: true));
    public TargetsSelector GetAdjacentDamageTargets() => DSL.Filter(GetAdjacentEnemies(), GetIsValidAdjacentEnemyTrigger());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A big unit can stand on the target and beside it at once; Unique keeps it from being
        // struck and pinned twice.
        var victims = DSL.Unique(GetMainDamageTarget() + GetAdjacentDamageTargets());
        // The target tile counts towards nrOfTiles, hence the subtraction: 4 means the target and
        // three random neighbours.
        var others = DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target), DSL.Subtract(Variable(Var.nrOfTiles, abilityState), DSL.One));
        Execute(
            StrikeWithAbility(victims, GetDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Toxic))
            & AddEffect(EffectType.Pinned, victims)
            & DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.Target, DSL.Target + others),
            entities);
    }
}
