using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Tries out what players are told by the way. All of it is made up.</summary>
public sealed class DebugToastsWidget : DebugPanel
{
    private const int Progress = 50, Most = 100;
    private static readonly TimeSpan _shortTime = TimeSpan.FromSeconds(40);

    public override string Name => "Banners";
    public override int Order => 41;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Message Short", () => Menus.notificationView.ShowNotification("This is a short message", MessageNotificationElement.MessageNotificationIconType.Default)),
        new DebugButton("Message Long", () => Menus.notificationView.ShowNotification(
            "This is a very long multi-line message that could not fit into the whole container", MessageNotificationElement.MessageNotificationIconType.Default)),
        new DebugButton("Gift", () => Menus.notificationView.HandleGuildGiftingDonationReceived("upgDmgC003", 1, "Player1")),
        new DebugButton("Quest", () => Show(null)), new DebugButton("Timed Quest", () => Show(TimeManager.ServerTimeUtc() + _shortTime)),
        new DebugButton("Upload logs", () =>
        {
            (Local.Services.logUploadManager as LogUploadManager)?.UploadLogs("MANUAL_UPLOAD_UNKNOWN_ERROR", LogMetadata.UploadType.Manual);
            Local.Services.logUploadManager.UploadUserProgression();
        }),
    ];

    private void Show(DateTime? validUntil)
    {
        QuestTask task = new(Progress, Most, "Quests/ApplyUpgrades_description", QuestTaskType.ApplyUpgrades, new(), null);
        var quest = TestDouble.New<TestQuestModel>(it =>
        {
            (it.Id, it._QuestName, it._Tasks, it._GetValidUntil) = (new("test"), new("intro_use_abilities_01"), [task], validUntil);
            it._VisualId = Menus.Player.questProgression.GetRegularQuestModels().FirstOrDefault()?.VisualId();
        }).Object;
        Menus.notificationView.ShowQuestNotification(quest, task, Progress);
    }
}
