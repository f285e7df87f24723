namespace KalnBattle;

/// <summary>Keeps a unit that must attack somebody, and can from where it stands, in its place.</summary>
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
