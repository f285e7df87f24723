namespace KalnBattle;

public sealed class BrunhalRocketLauncherEffect()
    : PendingAttack(ActiveAbilityType.BrunhalRocketLauncher, TriggeredAbilityType.BrunhalRocketLauncher_Attack, PendingAttacker.BondedEntity);

/// <summary>Marks the enemies near the target tile that the rocket launcher can see, because friends of its faction are near them.</summary>
public sealed class BrunhalRocketLauncher_SpottedTargetEffect() : BaseEffect(ActiveAbilityType.BrunhalRocketLauncher)
{
    protected override TargetsSelector Targets
    {
        get
        {
            var near = DSL.SurroundingUnits(DSL.ActiveTarget, Constant(Const.range), unique: true, includeCenter: false);
            return DSL.Filter(
                DSL.Enemies(SourceUnit, DSL.SurroundingUnits(DSL.Owner, 1, unique: true, includeCenter: true)),
                DSL.AmountIsGreaterThanZero(DSL.UnitsFromFaction(DSL.Friends(SourceUnit, near), UnitFaction.BelvoraOrdovar)));
        }
    }

    /// <summary>The effect ends with the launcher, because no rockets follow then.</summary>
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType is EventTriggerType.UnitRemoved or EventTriggerType.PreUnitDeath_2
            ? React(DSL.AreEqual(GetSourceUnitSelector(effect), DSL.Target), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilities(entities, effect, triggerType);
}
