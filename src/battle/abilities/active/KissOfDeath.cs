/*
 * Makes the caster untargetable, runs the chain of attacks, moves the caster by flight, and
 * removes the effect again, all in one atomic group. The removal must follow the move, or the
 * caster would be targetable before it has landed.
 */
namespace KalnBattle;

/// <summary>Attacks a chain of enemies while the caster can't be targeted, and lands next to the last of them.</summary>
public sealed class KissOfDeathAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var attacked = DSL.UnitsAttackedThisTurn(DSL.Caster);
        // Tries the tiles beside the last attacked unit, then those beside the one at index 1,
        // then those beside the target.
        var landing = FreeTilesBeside(DSL.Last(attacked)).Otherwise(FreeTilesBeside(DSL.AtIndex(attacked, 1))).Otherwise(FreeTilesBeside(DSL.Target));
        ExecuteAtomic(
            AddEffect(EffectType.Untargetable, DSL.Caster)
            & DSL.ChainAttackDamage(
                DSL.Target, struck => DSL.AdjacentEnemies(DSL.Caster, DSL.Last(struck), unique: true), Variable(Var.maxAdjacentTargets, abilityState),
                DmgDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.DirectDamage), DSL.Direct(GetHits()), AbilityType,
                chainOptions: new() { SelectNextTargetBeforeExecutingTheLast = true })
            & DSL.MoveUnit(
                DSL.Caster, DSL.First(DSL.SortTilesByUtility(landing, DSL.Caster, UtilityType.Tile), 1),
                new() { OverridePathfinderType = PathfinderType.Fly })
            & DSL.RemoveEffect(DSL.Caster, EffectType.Untargetable),
            entities, GroupType.Ability_AtomicGroup);
    }

    private TargetsSelector FreeTilesBeside(ITargetsSelector unit) => DSL.CanAddUnit(DSL.AdjacentTiles(unit)) - DSL.CasterTiles;
}
