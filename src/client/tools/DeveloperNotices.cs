/*
 * Start hooks a single instance to the logger, the player's services and the guild quests, and
 * these subscriptions are what keeps it alive. Errors and refusals are shown only if the settings
 * ask for them.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows developers notices over the pages that otherwise only stand in the log.</summary>
internal sealed class DeveloperNotices(MenuSystems menus) : KalnLoggerErrorListener
{
    public static void Start(Globals globals, LocalPlayer player)
    {
        DeveloperNotices it = new(globals.menuSystems);
        globals.logger.AddErrorListener(it);
        player.Services.onErrorReceived += it.HandleRefusal;
        player.Services.onSyncWarning += it.HandleSyncWarning;
        player.Progression.guildQuestProgression.OnSyncWarning += it.HandleSyncWarning;
        GlobalEvents.AddGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, static () => Globals.ShowSaveNotification("Save"));
    }

    public void HandleKalnLoggerError(KalnCrashReportError error)
    {
        if (menus.Settings.IsNotifyOnError()) menus.notificationView.ShowDevErrorNotification(error.Message);
    }

    private void HandleRefusal(Error error)
    {
        if (menus.Settings.IsNotifyOnError()) menus.notificationView.ShowDevWarningNotification($"{error.GetErrorMessage()}");
    }

    /// <summary>
    /// Ignores that setting, and also uploads the client's logs and the player's progression, so
    /// that the state behind the warning can be examined. The first upload is skipped if its
    /// manager is null.
    /// </summary>
    private void HandleSyncWarning(string warning)
    {
        menus.notificationView.ShowDevWarningNotification($"Sync warning\n{warning}");
        var services = menus.Campaign.Player.Services;
        services.logAutoUploadManager?.UploadClientLogs("SYNC_WARNING");
        services.logUploadManager.UploadUserProgression();
    }
}
