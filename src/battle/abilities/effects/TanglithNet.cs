/*
 * A counter-attack that comes before the blow that provokes it, and takes its damage profile and
 * number of hits from the ability's configuration.
 */
namespace KalnBattle;

/// <summary>Strikes before an enemy's normal attack in melee, once a round.</summary>
public sealed class TanglithNet_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerRound, TriggeredAbilityType.TanglithNet)
{
    protected override bool IsPreAttack => true;
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    /// <summary>
    /// All three conditions must hold: a shot, or a melee attack that isn't a normal one, provokes
    /// nothing.
    /// </summary>
    protected override AbilityTrigger GetAttackTrigger() => DSL.OwnerOrOwnerTileIsTarget & DSL.IsMeleeAttack() & DSL.IsNormalAttack();

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        AttackDamage(effect, Config.GetDamageProfile(), Config.GetNumberConstant(Const.nrOfHits));
}
