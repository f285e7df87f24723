/*
 * Adds an AI-driven retreat to the normal attack, limited by Const.maxMov and guided by distance
 * to enemies and tile utility.
 */
namespace KalnBattle;

/// <summary>Attacks once per turn, and then retreats.</summary>
public sealed class HitAndRunAbility : NormalAttackAbility
{
    private readonly UtilityDefinition _retreatDefinition = new([new(UtilityType.MaxDistanceToEnemies), new(UtilityType.Tile)]);

    /// <summary>
    /// A count of 0 passes, and 1 or more blocks it.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        Attack(abilityState) & DSL.PerformAIMovement(DSL.Caster, Constant(Const.maxMov), _retreatDefinition);
}
