/*
 * Gives code in KalnBattle something to compile against and construct for operations that have no
 * class of their own there. The classes are empty: the constructor ignores its arguments, and the
 * methods inherited from MissingOperation throw NotSupportedException. Replacement works through
 * C# name lookup, in which a type in the enclosing namespace wins over one imported by a using
 * directive. So a class of the same name in KalnBattle is chosen without a change to the code that
 * creates it, provided that the types here are reached by an import and not by their full names.
 */
#pragma warning disable CS9113 // the arguments are for the operations to come
namespace KalnBattle.Missing;

// Each of these operations is still to be written. One of the same name in KalnBattle takes its place by itself:
// write it there, with the arguments that OperationProcessor passes on, and delete its line here when convenient.

public sealed class SetupGameOperation(params object?[] _) : MissingOperation;
/// <summary>
/// As with the other classes here, the params array accepts any number of positional arguments, but
/// a named argument does not compile, since no parameter has that name. Creating an instance does
/// not throw, so an object that builds all its operations in advance still works until one of these
/// is called.
/// </summary>
public sealed class AddTileOperation(params object?[] _) : MissingOperation;
public sealed class AddPlayerOperation(params object?[] _) : MissingOperation;
public sealed class UpdatePlayerAverageUnitLevelsOperation(params object?[] _) : MissingOperation;
public sealed class AddEnvironmentAbilityOperation(params object?[] _) : MissingOperation;
public sealed class AddEffectOperation(params object?[] _) : MissingOperation;
public sealed class RemoveEffectOperation(params object?[] _) : MissingOperation;
public sealed class StartMatchOperation(params object?[] _) : MissingOperation;
public sealed class AddActiveAbilityOperation(params object?[] _) : MissingOperation;
public sealed class AddTriggeredAbilityOperation(params object?[] _) : MissingOperation;
public sealed class RemoveActiveAbilityOperation(params object?[] _) : MissingOperation;
public sealed class RemoveTriggeredAbilityOperation(params object?[] _) : MissingOperation;
public sealed class ActivateEffectOperation(params object?[] _) : MissingOperation;
public sealed class DeactivateEffectOperation(params object?[] _) : MissingOperation;
public sealed class RefreshEffectsOperation(params object?[] _) : MissingOperation;
public sealed class PauseEffectUpdatesOperation(params object?[] _) : MissingOperation;
public sealed class UnpauseEffectUpdatesOperation(params object?[] _) : MissingOperation;
public sealed class EvaluateTriggerOperation(params object?[] _) : MissingOperation;
public sealed class RegisterEntityForTriggersOperation(params object?[] _) : MissingOperation;
public sealed class UnregisterEntityFromTriggersOperation(params object?[] _) : MissingOperation;
public sealed class TriggerTriggeredAbilityOperation(params object?[] _) : MissingOperation;
public sealed class RemoveEffectsOperation(params object?[] _) : MissingOperation;
public sealed class RemoveUnitEffectsOperation(params object?[] _) : MissingOperation;
public sealed class InitializeConnectivityOperation(params object?[] _) : MissingOperation;
public sealed class InitializeMatchOperation(params object?[] _) : MissingOperation;
public sealed class InitializeActorAbilitiesOperation(params object?[] _) : MissingOperation;
public sealed class IncreaseEffectLevelOperation(params object?[] _) : MissingOperation;
public sealed class SetEffectLevelOperation(params object?[] _) : MissingOperation;
public sealed class DecreaseEffectLevelOperation(params object?[] _) : MissingOperation;
public sealed class ChangeEffectTurnsOperation(params object?[] _) : MissingOperation;
public sealed class UpdateActiveAbilityBlockerOperation(params object?[] _) : MissingOperation;
public sealed class SetActiveAbilityUsedOperation(params object?[] _) : MissingOperation;
public sealed class ResetActiveAbilityOperation(params object?[] _) : MissingOperation;
public sealed class SimulateEffectsOperation(params object?[] _) : MissingOperation;
public sealed class InvalidateCachesOperation(params object?[] _) : MissingOperation;
public sealed class InitUnitActiveAbilityModificationOperation(params object?[] _) : MissingOperation;
public sealed class AddUnitActiveAbilityModificationOperation(params object?[] _) : MissingOperation;
public sealed class AddMachineOfWarPlatformOperation(params object?[] _) : MissingOperation;
public sealed class SpendAmmoOperation(params object?[] _) : MissingOperation;
public sealed class AddReinforcementPointOperation(params object?[] _) : MissingOperation;
public sealed class RemoveReinforcementPointOperation(params object?[] _) : MissingOperation;
public sealed class AddReinforcementShieldOperation(params object?[] _) : MissingOperation;
public sealed class ChangeAbilityCooldownOperation(params object?[] _) : MissingOperation;
public sealed class AddResurrectDraftPointOperation(params object?[] _) : MissingOperation;

/// <summary>Fails when it is used, and says which operation was meant.</summary>
public abstract class MissingOperation
{
    /// <summary>
    /// The return type is dynamic so that a call compiles whether the caller ignores the result or
    /// uses it as a bool, an entity or another type. No conversion takes place, because the
    /// exception comes first. The eight methods differ only in name; an operation called through
    /// another name needs a method added here.
    /// </summary>
    public dynamic Execute(params object?[] _) => throw Missing();
    public dynamic ExecuteAbilityActionFor(params object?[] _) => throw Missing();
    public dynamic ExecuteEnvironmentAbility(params object?[] _) => throw Missing();
    public dynamic ExecuteImmediately(params object?[] _) => throw Missing();
    public dynamic ExecuteMovementFor(params object?[] _) => throw Missing();
    public dynamic ExecuteSimulation(params object?[] _) => throw Missing();
    public dynamic ImmediatelyExecute(params object?[] _) => throw Missing();
    public dynamic VerifyUnitTurnEnded(params object?[] _) => throw Missing();

    /// <summary>
    /// GetType gives the derived class, so a call on SpendAmmoOperation reports "SpendAmmoOperation
    /// does not exist yet". The exception is only created here and thrown by the method that was
    /// called, so the stack trace starts at that method.
    /// </summary>
    NotSupportedException Missing() => new($"{GetType().Name} does not exist yet");
}
