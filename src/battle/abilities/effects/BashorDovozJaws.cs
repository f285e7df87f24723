/*
 * Sets up a counterattack on the attacker, during enemy turns and at most once per turn, for
 * direct or tile-targeted melee attacks on the owner.
 */
namespace KalnBattle;

/// <summary>Strikes back after an attack in melee.</summary>
public sealed class BashorDovozJaws_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, TriggeredAbilityType.BashorDovozJaws)
{
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    protected override AbilityTrigger GetAttackTrigger() => DSL.OwnerOrOwnerTileIsTarget & DSL.IsMeleeAttack();

    /// <summary>
    /// Damage profile and hit count are read from the configuration, so neither is fixed in this
    /// class.
    /// </summary>
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        AttackDamage(effect, Config.GetDamageProfile(), Config.GetNumberConstant(Const.nrOfHits));
}
