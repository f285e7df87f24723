using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<TimedReminderPopup> timedReminderPopup => field ??= Create<TimedReminderPopup>();
}

/// <summary>A reminder whose layout comes from the configuration and which is shown now and then for some time. The configuration fills the marked parts and defines the button's action.</summary>
public sealed class TimedReminderPopup : PanelPopup
{
    private const string TimerName = "layout_timer_locator", CloseButtonName = "layout_close_button", ClosePopup = "ClosePopup";
    private const float PictureHeight = 420;

    private SceneObject? _layout;

    public void Show(ITimedReminderModel timedReminderModel, IEnumerable<ViewCommandsConfig> commands)
    {
        ReturnAllTrackedInstancesToPool();
        if (_layout == null) CloseButton.Mark(CloseButtonName);
        else DestroyNow(_layout);
        // The previous reminder may have set another action.
        CloseButton.Clicked.RemoveAll();
        CloseButton.Clicked.Add(HandleOnCloseTapped);
        CloseButton.SceneObject.SetActive(true);
        var layout = Stack(Body, 24);
        layout.Transform.SiblingIndex = 0;
        _layout = layout.SceneObject;
        Text("", "title.center", layout).Mark("layout_title");
        Shape.New<RectTransform>("Picture", "", layout).Size(0, PictureHeight).Mark("layout_root");
        Text("", "body.center", layout).Mark("layout_text");
        // The configuration may hide the timer.
        Countdown.InMiddle(Stack(layout).Mark(TimerName)).Show(
            timedReminderModel.GetEndDate().ToDateTime(), Menus.Player.TimeSource, (label, first, second) => KalnLocalization.HomeScreenEvents.Time(label, false, first, second));
        var button = Act("", "button.primary", layout, () => { }).Main().Mark("layout_button");
        button.SceneObject.Name = "layout_button";
        button.GetInChildren<TextLabel>(inactive: true)[0].Mark("layout_button_text");
        Menus.Widgets.UiComposer.Compose(Body, commands, null, this, CallbackHandler);
        AnimateShow();
    }

    /// <param name="parameter">The actions to run one after the other: to close the popup or to open a page.</param>
    public void CallbackHandler(string parameter)
    {
        foreach (var part in parameter.Split(';', StringSplitOptions.RemoveEmptyEntries))
        {
            if (part == ClosePopup) HandleOnCloseTapped();
            else ViewCommandExecutor.ToDeepLink(part, null, null, null, null);
        }
    }

    protected override void Build() { }
}

// Reminders of the configuration
public sealed partial class ViewCommandExecutor
{
    public bool ShowTimedRemindersIfNecessary()
    {
        var player = menus.Player;
        if (!player.FeatureUnlocker.HasUnlockedTimedReminders()
            || !player.playerProgression.ShowNextTimedReminderIfNecessary(player.TimeSource.GetServerTimeUtcAsDateTime(), out var reminder)) return false;
        KalnViewLogger.AddBreadcrumb(LogTopic.TimedReminders, "Show timed reminder UI for {0}", reminder);
        menus.timedReminderPopup.Get()!.Show(reminder, ((ViewsConfig)player.ViewsConfig).GetViewCommandsConfigs(reminder.GetViewCommandsConfigIds()));
        return true;
    }
}
