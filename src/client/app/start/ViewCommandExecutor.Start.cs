namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    public void ToInitialScreenAfterLoading(bool inhibitOpeningQuestScreen) => ToHome(false);
}
