namespace KalnBattle;

/// <summary>A unit that is forced to attack certain targets can't move when it can reach one of them already.</summary>
public sealed class InstinctiveBehaviourBlockMovementEffect() : BlockUnitMovementEffect(TriggeredAbilityType.InstinctiveBehaviour)
{
    protected override AbilityTrigger ActiveWhen
    {
        get
        {
            var forced = DSL.ForcedAttackTargets(DSL.Owner);
            return DSL.IsOwnersTurn() & DSL.IsWalkable(DSL.Tiles(DSL.Owner)) & DSL.AmountIsGreaterThanZero(forced)
                & DSL.Any(forced, DSL.IsInAttackOrAbilityRange(DSL.Owner, DSL.ActiveTarget));
        }
    }
}
