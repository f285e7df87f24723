/*
 * Counts the icy tiles around the caster, its own tile included, and turns that count into health
 * and into extra damage. CreateBehaviour takes the tile selector once and shares it between both
 * counts and the removal, and the selector is cached so that all three work on the same set of
 * tiles.
 */
namespace KalnBattle;

/// <summary>Removes the ice around the caster. Each icy tile gives the caster health, and adds damage to the hit on the target.</summary>
public sealed class IceAssemblyAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    private readonly EffectType[] _removableEffectTypes = [EffectType.Ice];

    public TargetsSelector IceTilesInRange() => DSL.Cache(
        DSL.EntitiesWithEffects(DSL.SurroundingTiles(DSL.CasterTile, includeCenter: true, Constant(Const.iceRange)), _removableEffectTypes));

    /// <summary>
    /// With extraHp 5 and three icy tiles the caster gains 15 health; without ice it gains 0.
    /// </summary>
    public IAmountFormula HealthAmount(AbilityState abilityState, IAmountFormula amountOfIceTiles) =>
        DSL.Multiply(Variable(Var.extraHp, abilityState), amountOfIceTiles);

    /// <summary>
    /// The ice bonus is the same either way; random only decides whether the base damage is a range
    /// or its average.
    /// </summary>
    public IAmountFormula AttackAmount(AbilityState abilityState, IAmountFormula amountOfIceTiles, bool random) => DSL.Sum(
        random ? MinMaxBaseDamage(abilityState) : MinMaxBaseDamageAverage(abilityState),
        DSL.Multiply(Variable(Var.extraDmg, abilityState), amountOfIceTiles));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var ice = IceTilesInRange();
        return DSL.AddHealth(DSL.Caster, HealthAmount(abilityState, DSL.Count(ice)))
            & HitWithAbility(DSL.Target, AttackAmount(abilityState, DSL.Count(ice), random: true), DamageType.Magical)
            & DSL.RemoveEffect(ice, EffectType.Ice);
    }
}
