/*
 * Declares the whole board as its range and lets the dynamic rule narrow that to synapse range.
 * The first attack is not executed here but handed to the spawn as the new unit's behaviour.
 */
namespace KalnBattle;

/// <summary>Spawns a unit on any tile in the synapse range of the caster's team. The spawned unit attacks the nearest enemy, if it can.</summary>
public sealed class AlphaWarriorAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree |
        TargetingRule.AllowObscuredTarget),
    AbilityAttackType.Others)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// No event is being processed during targeting, so the trigger is evaluated by hand, with the
    /// caster also standing in as actor.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        DSL.IsInTeamSynapseRange(DSL.Target, DSL.Caster).ShouldTrigger(new(caster: caster, actor: caster, target: target), EventTriggerType.Custom)
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Enemies are judged from the caster's side, but distance is measured from the target
        // tile, because that is where the new unit will stand.
        var nearest = DSL.First(DSL.NearestAttackableEnemies(DSL.Caster, DSL.TargetTiles), 1);
        var options = SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, nearest, AbilityType) };
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, GetSummonId(), options), entities);
    }
}
