/*
 * Hands ability names and resurrection points to the flyout methods of StateMachineActions.
 */
namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Shows messages over the board.</summary>
    public sealed class FlyoutActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>Shows the name of the ability over the unit's head.</summary>
        public void Ability(AUnitView? unit, string abilityId, bool isActive)
        {
            // The unit must exist, because its head pivot supplies both the position and the
            // transform of the flyout.
            var head = unit!.GetPivotPoint(UnitViewPivotPoint.Head);
            // Without StateMachineActions the flyout is skipped, but AbilitySigns.Leave is still
            // called.
            Shared.StateMachineActions?.FlyoutAbility(head.Position, abilityId, isActive, head);
            AbilitySigns.Leave(unit);
        }

        public void ResurrectPoint(Vector3 position) => Shared.StateMachineActions.FlyoutResurrectPoint(position);
        public void ResurrectPointToReinforcement(Vector3 position) => Shared.StateMachineActions.FlyoutResurrectPointToReinforcement(position);
    }
}
