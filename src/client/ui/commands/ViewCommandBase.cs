namespace KalnClient;

/// <summary>Something that goes on after the call that began it: it waits for an answer, or for the player's state to change.</summary>
public interface IViewCommand
{
    /// <summary>The menus make room for a battle, or come back from one: what it was to show there has no place any more.</summary>
    void CancelCommand();
}

/// <summary>Counts as running from the beginning.</summary>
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
        // They may end by it, or begin others.
        foreach (var command in _viewCommands.ToArray()) command.CancelCommand();
    }
}

public sealed partial class MenuSystems
{
    public void CancelRunningCommands() => (viewCommandExecutor as ViewCommandExecutor)?.CancelRunningCommands();
}
