namespace KalnBattle;

/// <summary>A commander's friends around it fight better. Which stat that is, the ability says.</summary>
public abstract class PathOfCommandEffect() : ADynamicStatModifierEffect(TriggeredAbilityType.PathOfCommand)
{
    protected TargetsSelector FriendsInRange => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);

    protected override AbilityTrigger ActiveWhen => DSL.IsTargetable(DSL.Owner);
    protected override RefreshEffectTrigger[] GetRefreshTriggers() => WhenUnitsMoveOrEffectsChange;
}
