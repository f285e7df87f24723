/*
 * Strikes the chosen target together with at most two others, all in a single call with the same
 * damage formula. The others are drawn from around the caster, not around the target.
 */
namespace KalnBattle;

/// <summary>Also hits two more enemies around the caster.</summary>
public sealed class HarbingerOfDestructionAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    private const int AdditionalTargets = 2;

    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <param name="random">Whether the targets are random; otherwise they are the first two.</param>
    public TargetsSelector GetAdditionalTargets(ITargetsSelector target, bool random)
    {
        // Taking the target out keeps it from being hit a second time as an additional one.
        var enemies = DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true) - target;
        var candidates = DSL.Damageable(DSL.Unobscured(DSL.Caster, enemies));
        // The draw can differ from call to call, whereas the first two are a plain cut of the
        // list.
        return random ? DSL.PickRandomly(candidates, AdditionalTargets, includeTaunt: true) : DSL.First(candidates, AdditionalTargets);
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(StrikeWithAbility(DSL.Target + GetAdditionalTargets(DSL.Target, random: true), MinMaxDamage(abilityState)), entities);
}
