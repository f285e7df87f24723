/*
 * Supplies data for a throw and performs none of it: a path of seven relative steps and a damage
 * number per level. The behaviour it creates is empty, so running the ability leaves the board
 * unchanged.
 */
namespace KalnBattle;

/// <summary>Does nothing itself. The computer player throws the target along the path given here.</summary>
public sealed class CrushingTossAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsDisplaceable), AbilityAttackType.Others)
{
    /// <summary>
    /// Built once per instance, and To flags each step as part of the path.
    /// </summary>
    public IReadOnlyList<PathDefinitionNode> TargetingShapeDirections { get; } =
    [
        To(RelativeDirection.Forward), To(RelativeDirection.ForwardRight), To(RelativeDirection.ForwardLeft), To(RelativeDirection.ForwardLeft),
        To(RelativeDirection.ForwardLeft), To(RelativeDirection.ForwardLeft), To(RelativeDirection.BackwardLeft),
    ];

    public int DamageAmount(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Nothing();

    private static PathDefinitionNode To(RelativeDirection direction) => new() { Direction = direction, AddToPath = true };
}
