namespace KalnBattle;

/// <summary>Base of effects with which a commander raises a stat of the friends around it.</summary>
public abstract class PathOfCommandEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.PathOfCommand)
{
    protected TargetsSelector FriendsInRange => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);

    protected override AbilityTrigger ActiveWhen => DSL.IsTargetable(DSL.Owner);
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;
}
