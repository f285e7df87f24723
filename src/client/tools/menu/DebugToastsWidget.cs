using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Tries out notifications, with made-up content.</summary>
public sealed class DebugToastsWidget : DebugPanel
{
    private const int Progress = 50, Most = 100;
    private static readonly TimeSpan _shortTime = TimeSpan.FromSeconds(40);

    public override string Name => "Banners";
    public override int Order => 41;
    public override bool IsThere => !IsInBattle;

    public override IEnumerable<DebugElement> Elements =>
    [
        Look("Message Short", it => it.ShowNotification("This is a short message", MessageNotificationElement.MessageNotificationIconType.Default)),
        Look("Message Long", it => it.ShowNotification("This is a very long multi-line message that could not fit into the whole container", MessageNotificationElement.MessageNotificationIconType.Default)),
        Look("Gift", it => it.HandleGuildGiftingDonationReceived("upgDmgC003", 1, "Player1")),
        Look("Quest", _ => Show(null)), Look("Timed Quest", _ => Show(TimeManager.ServerTimeUtc() + _shortTime)),
        new DebugButton("Upload logs", () =>
        {
            Local.Services.crashLogManager?.UploadLogs("MANUAL_UPLOAD_UNKNOWN_ERROR", LogMetadata.UploadType.Manual);
            Local.Services.logUploadManager.UploadUserProgression();
        }) { Obstacle = () => Local.Services.crashLogManager is not null ? null : "Without a server nobody takes them." },
    ];

    /// <summary>Returns a button that closes this menu and shows a notification, as banners wait until nothing covers the page.</summary>
    private DebugButton Look(string name, Action<NotificationView> tell) => new(name, () =>
    {
        Menus.debugSettingsMenu.Hide();
        tell(Menus.notificationView);
    });

    private void Show(DateTime? validUntil)
    {
        QuestTask task = new(Progress, Most, "Quests/ApplyUpgrades_description", QuestTaskType.ApplyUpgrades, new(), null);
        var quest = TestDouble.New<TestQuestModel>(it =>
        {
            (it.Id, it._QuestName, it._Tasks, it._GetValidUntil) = (new("test"), new("betterArms"), [task], validUntil);
            it._VisualId = Menus.Player.questProgression.GetRegularQuestModels().FirstOrDefault()?.VisualId();
        }).Object;
        Menus.notificationView.ShowQuestNotification(quest, task, Progress);
    }
}
