using KalnBattle;

namespace KalnClient;

/// <summary>Keys for the values that the visuals of abilities pass to the handlers of their groups.</summary>
public enum VisualsInputType { ProjectileStartPosition = 0 }

/// <summary>Plays a message of the stream. It calls back exactly once at the end, possibly before Execute returns.</summary>
public interface IMessageHandler
{
    string Name { get; }
    void Execute(IMessage message, Action<IMessage>? onFinished, Dictionary<VisualsInputType, object>? input = null);

    /// <summary>Cancels the message without a callback.</summary>
    void Abort();
}

public interface IQueueableMessageHandler : IMessageHandler
{
    /// <summary>Combines this handler and the message to an action for a sequence.</summary>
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

    /// <summary>Registers a listener that is told about the progress of the current activity.</summary>
    void RegisterActivityStepListener(OnGroupHandlerActivity listener);

    /// <summary>The name of the innermost running group handler; empty without one.</summary>
    string GetCurrentlyRunningHandlerString();

    /// <summary>The names of all running handlers, beginning with the outermost.</summary>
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

    /// <summary>The names of all running handlers in the order of their start.</summary>
    string GetCurrentlyRunningHandlersString();
}

public interface IQueueableStepHandlerFactory : IStepHandlerFactory
{
    IQueueableMessageHandler CreateQueueableHandler(StepType stepType);
}

/// <summary>Creates handlers that act as soon as a message arrives, before earlier ones have been shown.</summary>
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
    /// <summary>Whether all messages that have arrived were shown.</summary>
    bool IsIdle { get; }
}
