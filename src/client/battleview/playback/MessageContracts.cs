using KalnBattle;

namespace KalnClient;

/// <summary>Keys of what ability visuals pass to the handlers of their groups.</summary>
public enum VisualsInputType { ProjectileStartPosition = 0 }

/// <summary>Plays one message of the stream and calls back exactly once when it is done, possibly before Execute returns.</summary>
public interface IMessageHandler
{
    string Name { get; }
    void Execute(IMessage message, Action<IMessage>? onFinished, Dictionary<VisualsInputType, object>? input = null);

    /// <summary>Stops waiting. Nobody is called back.</summary>
    void Abort();
}

public interface IQueueableMessageHandler : IMessageHandler
{
    /// <summary>This handler and the message as one action of a sequence.</summary>
    IQueueableAction AsQueueableMessage(IMessage message);
}

public interface IMessageExecutionObserver
{
    void HandleOnExecutionStarted(IQueueableMessageHandler handler);
    void HandleOnExecutionFinished(IQueueableMessageHandler handler);
}

public delegate void OnGroupHandlerActivity(string activityName);
public delegate void OnStepHandlerActivity(string activityName);

public interface IGroupHandlerFactory
{
    IMessageHandler CreateHandler(GroupMessage group);
    void RegisterActivityListener(OnGroupHandlerActivity listener);

    /// <summary>For how far the latest activity has come.</summary>
    void RegisterActivityStepListener(OnGroupHandlerActivity listener);

    /// <summary>The name of the innermost group handler that runs; empty when none does.</summary>
    string GetCurrentlyRunningHandlerString();

    /// <summary>The names of all that runs, the outermost first.</summary>
    string GetCurrentlyRunningHandlersString();
}

public interface IQueueableGroupHandlerFactory : IGroupHandlerFactory
{
    IQueueableMessageHandler CreateQueueableHandler(GroupType groupType, EntityId? lookAtId = null, EntityId? lookAwayFromId = null);
}

public interface IStepHandlerFactory
{
    IMessageHandler CreateHandler(StepType stepType);
    IQueueableMessageHandler CreateAddUnitQueueableHandler(EntityId? lookAtId = null, EntityId? lookAwayFromId = null);
    void RegisterActivityListener(OnStepHandlerActivity listener);

    /// <inheritdoc cref="IGroupHandlerFactory.RegisterActivityStepListener"/>
    void RegisterActivityStepListener(OnStepHandlerActivity listener);

    /// <summary>The names of all that runs, in the order of their start.</summary>
    string GetCurrentlyRunningHandlersString();
}

public interface IQueueableStepHandlerFactory : IStepHandlerFactory
{
    IQueueableMessageHandler CreateQueueableHandler(StepType stepType);
}

/// <summary>Makes handlers that act the moment a message arrives, before it is its turn.</summary>
public interface IPeekingStepHandlerFactory
{
    IPeekingMessageHandler? CreateHandlerIfNecessary(StepType stepType);
}

public interface IPeekingMessageHandler
{
    void Execute(IMessage message);
}

public interface IMessageQueueStatusProvider
{
    /// <summary>Whether all that has arrived has been shown.</summary>
    bool IsIdle { get; }
}
