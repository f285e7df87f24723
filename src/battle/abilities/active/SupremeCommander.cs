
/*
 * Spawns units on free tiles next to the caster and then makes friends with listed ids act as a
 * group, with the spawn first so that new guards already stand on the board when the order is
 * given.
 */
namespace KalnBattle;

/// <summary>Spawns guards, and lets units under the caster's command act.</summary>
public sealed class SupremeCommanderAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget | TargetingRule.CasterHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        int summons = Config.GetNumberConstant(Const.nrOfSummons) + entities.Caster.GetAbilityStatModification(Const.nrOfSummons);
        // A range modification replaces the configured range instead of adding to it: 2 with a
        // modification of 3 gives 3.
        int otherRange = entities.Caster.GetAbilityStatModification(Const.range);
        int range = otherRange != 0 ? otherRange : Config.GetNumberConstant(Const.range);
        ExecuteAtomic(
            DSL.Spawn(
                DSL.Caster, DSL.RandomAdjacentFreeTile(DSL.Caster, DSL.Direct(summons)), Config.GetStringConstant(Const.unitId),
                SummonOptions(abilityState)),
            entities, GroupType.SupremeCommander_Spawn);
        // A missing id list counts as empty, so nobody is commanded.
        var commanded = DSL.UnitsWithIds(
            DSL.SurroundingFriends(DSL.Caster, DSL.CasterTile, range, unique: true), Config.GetStringArrayConstant(Const.affectedUnitIds) ?? []);
        Execute(DSL.PerformAIAction(commanded, actAsAGroup: true, forced: true), entities);
    }
}
