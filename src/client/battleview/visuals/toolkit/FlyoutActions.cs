namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Messages over the board.</summary>
    public sealed class FlyoutActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void ResurrectPoint(Vector3 position) => Shared.StateMachineActions.FlyoutResurrectPoint(position);
        public void ResurrectPointToReinforcement(Vector3 position) => Shared.StateMachineActions.FlyoutResurrectPointToReinforcement(position);
    }
}
