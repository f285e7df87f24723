/*
 * Fires one strike per collected rocket, each at a newly drawn enemy in range, and sets fire to
 * the tiles of the enemy it hits.
 */
namespace KalnBattle;

/// <summary>Fires the rockets that the caster has collected at random enemies in range.</summary>
public sealed class RocketBarrageAbility() : AActiveAbility(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions, AbilityAttackType.Others)
{
    public int GetRange() => Config.GetNumberConstant(Const.range);
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public TargetsSelector GetPotentialTargets() => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, GetRange(), unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        // Read once before the loop, so the number stays fixed during the barrage; at 0 nothing is
        // fired.
        var rockets = entities.Caster.GetAbilityStatModification(Const.nrOfProjectiles);
        DSL.AtomicGroup(GroupType.RocketBarrage, () =>
        {
            for (var i = 0; i < rockets; i++)
            {
                // The cache keeps the fire and the attack on the same random enemy. It is made
                // anew for each rocket, so one enemy can be drawn several times.
                var target = DSL.Cache(DSL.First(DSL.Randomize(GetPotentialTargets()), 1));
                var strike = DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Tiles(target))
                    & DSL.AttackWithAbilityDamage(DSL.Caster, target, damage, AbilityType, DamageType.Physical);
                // Executed inside the loop, so the next draw comes after this rocket has been
                // carried out.
                Execute(DSL.Group(strike, target, GroupType.Zinger), entities);
            }
        });
    }
}
