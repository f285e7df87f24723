/*
 * Separates the execution of a message from its wiring: Initialize must supply the services before
 * the first Apply.
 */
using KalnCore;

namespace KalnBattle;

public interface IInputMessageExecutor
{
    void Apply(IInputMessage message);
}

/// <summary>Executes messages and all their consequences.</summary>
public interface IInputMessageProcessor : IInputMessageExecutor
{
    void Initialize(IOperationProcessor operationProcessor, IStreamDispatcher dispatcher, IKalnLogger logger, IEntityServices services);
}
