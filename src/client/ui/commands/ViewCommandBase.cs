namespace KalnClient;

/// <summary>An action that goes on after the call that began it, because it waits for an answer or for a change of the player's state.</summary>
public interface IViewCommand
{
    /// <summary>Cancels the action because the menus are left for a battle or come back from one, so that its result has no place any more.</summary>
    void CancelCommand();
}

/// <summary>Base class for actions that implement <see cref="IViewCommand"/>. They count as running from their creation.</summary>
public abstract class ViewCommandBase : IViewCommand
{
    protected IViewCommandExecutor ViewCommandExecutor { get; }

    protected ViewCommandBase(IViewCommandExecutor viewCommandExecutor)
    {
        ViewCommandExecutor = viewCommandExecutor;
        viewCommandExecutor.Register(this);
    }

    public abstract void CancelCommand();
    protected void FinishCommand() => ViewCommandExecutor.Unregister(this);
}

public partial interface IViewCommandExecutor
{
    void Register(IViewCommand viewCommand);
    void Unregister(IViewCommand viewCommand);
}

public sealed partial class ViewCommandExecutor
{
    private readonly HashSet<IViewCommand> _viewCommands = [];

    public void Register(IViewCommand viewCommand) => _viewCommands.Add(viewCommand);
    public void Unregister(IViewCommand viewCommand) => _viewCommands.Remove(viewCommand);

    public void CancelRunningCommands()
    {
        // Commands may end or begin others while they are cancelled, so that a copy of the list is used.
        foreach (var command in _viewCommands.ToArray()) command.CancelCommand();
    }
}

public sealed partial class MenuSystems
{
    public void CancelRunningCommands() => (viewCommandExecutor as ViewCommandExecutor)?.CancelRunningCommands();
}
