/*
 * Strikes the target, clears away the dead, and then spawns units on the tiles of decoys next to
 * the caster. These are separate Execute calls, so each step finds the board as the one before
 * left it.
 */
namespace KalnBattle;

/// <summary>Also replaces the caster's decoys next to it by units.</summary>
public sealed class MightFromBelowAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    public TargetsSelector GetPossibleSpawnTiles() =>
        DSL.Tiles(DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Caster, DSL.CasterTiles, unique: true), UnitTrait.Decoy));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var strike = StrikeWithAbility(DSL.Target, GetDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Psychic));
        Execute(DSL.Group(strike, DSL.Caster, GroupType.Ability_Attack), entities);
        Execute(DSL.KillDeadUnits(DSL.Caster, DSL.Target), entities);
        // ActiveTarget stands for the unit just spawned, which thus attacks at once from its tile.
        var options = SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) };
        var summon = DSL.Spawn(DSL.Caster, GetPossibleSpawnTiles(), Config.GetStringConstant(Const.unitId), options);
        // A caster that did not survive its own attack summons nobody.
        Execute(DSL.If(DSL.IsAlive(DSL.Caster), DSL.Group(summon, DSL.Caster, GroupType.Ability_Summon)), entities);
    }
}
