/*
 * Supplies two debug pages, one that plays tutorials and conversations and one that raises notices
 * and popups. Each page offers controls, which act on the shared MadeUp.Menus, and named states,
 * which act on the menus handed to them. A state prepares its scene in a fixed order: it grows the
 * player where progress is needed, opens a screen, and only then shows the tutorial or notice over
 * it. Conversations can be played directly through the dialogue popup, or as part of a tutorial
 * run by a TutorialManager.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows tutorials: a speaker, and a control that is not darkened.</summary>
public sealed class TutorialsPage : MenuPage
{
    /// <summary>
    /// Each constant names one entry of States, so a new state needs both a constant and an entry
    /// there.
    /// </summary>
    public const string Talk = "Talk", Lead = "Lead", Far = "Far", Intercom = "Intercom";

    /// <summary>Lines of three speakers, each from another corner.</summary>
    private static readonly List<TutorialDialoguePartConfig> _three =
    [
        new() { AssetName = "belvoraPellion", NameLocalizationKey = "Units/belvoraPellion_Name", Position = TutorialCharacterPosition.TopLeft, LocalizationKeys = ["Units/skorrDestroyer_Description"] },
        new()
        {
            AssetName = "sarmaAlmoric", NameLocalizationKey = "Units/sarmaAlmoric_Name", Position = TutorialCharacterPosition.BottomRight, ViewingDirection = TutorialCharacterViewingDirection.Inversed,
            SpeechBubbleStyle = TutorialSpeechBubbleStyle.Angry, LocalizationKeys = ["UI/ApplyUnitUpgradePopup_Apply"],
        },
        new() { AssetName = "belvoraPellion", NameLocalizationKey = "Units/belvoraPellion_Name", Position = TutorialCharacterPosition.BottomLeft, LocalizationKeys = ["UI/ApplyUnitUpgradePopup_UpgradeNotInInventory", "UI/BattleFlyout_Block"] },
    ];

    /// <summary>
    /// Zero-based index into the list that Controls builds. It is kept here because that list is
    /// built anew on each read.
    /// </summary>
    private int _heard;

    public override string Name => "tutorials";

    protected override DebugElement[] Controls
    {
        get
        {
            // Flattens the tutorials into one entry per step, in their order, and leaves out steps
            // without a valid conversation, as these have nothing to play.
            var all = new KalnUniverse { Tutorials = TutorialContent.Read(Content.Tutorials) }.GetTutorials(Content.Config.dialogues).SelectMany(it => it.modals.Where(part => part.dialog.HasValidConversation), (it, part) => (Name: $"\"{it.id}\" \"{part.name}\"", part.dialog)).ToList();
            // The labels count from 1 but the index from 0, so "3 ..." is all[2]. The button looks
            // up _heard when it is pressed, in the list of this read.
            return
            [
                new DebugChoice("Words of a tutorial", [.. all.Select((it, i) => $"{i + 1} {it.Name}")], () => _heard, to => _heard = to),
                new DebugButton("Hear them", () => Hear(all[_heard].dialog.GetConversation(), all[_heard].dialog.conversationTheme)) { Note = "Whatever the player does." }, new DebugButton("Three who talk", () => Hear(_three)),
            ];
        }
    }

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Talk, menus => Start(menus, "won", commands => commands.ToCampaign(true, KalnBattle.CampaignType.Standard))),
        (Lead, menus => Start(menus, "welcome", commands => commands.ToHome(true))),
        (Far, menus => Start(menus, "summon", commands => commands.ToHome(true))),
        (Intercom, menus =>
        {
            menus.viewCommandExecutor.ToHome(true);
            // Bypasses the TutorialManager: a single part with two texts goes straight to the
            // dialogue, without callbacks.
            menus.tutorialPopupDialogue.Get()!.Show(
                [new() { NameLocalizationKey = "Units/sarmaVessant_Name", AssetName = "sarmaVessant", Position = TutorialCharacterPosition.BottomRight, SpeechBubbleStyle = TutorialSpeechBubbleStyle.Intercom,
                    LocalizationKeys = ["Tutorials/lost", "Tutorials/summon_one"] }],
                default, null, null);
        }),
    ];

    /// <summary>
    /// The nulls stand where a tutorial's step passes its callbacks for the end of the conversation
    /// and for a completed line, so listening here advances no step.
    /// </summary>
    private void Hear(List<TutorialDialoguePartConfig> lines, Boards.Theme theme = default) => MadeUp.Menus.tutorialPopupDialogue.Get()!.Show(lines, theme, null, null);

    /// <summary>
    /// Opens the screen before the tutorial starts, so that the tutorial runs over it. The id must
    /// exist in the tutorial content, since the result of Find is used without a check.
    /// </summary>
    private static void Start(MenuSystems menus, string id, Action<IViewCommandExecutor> open)
    {
        open(menus.viewCommandExecutor);
        TutorialManager tutorials = new(menus.Player, null, menus, Placeholder.Of<ITracking>(), isTouchScreen: false);
        tutorials.FollowTime(new Engine.SceneObject("Tutorials").Add<CallbackGameObject>());
        tutorials.StartTutorial(TutorialContent.Read(Content.Tutorials).Find(it => it.id == id)!, 0, out _, null, null);
    }
}

/// <summary>Shows notices over the menus, and those at the start of the game.</summary>
public sealed class NoticesPage : MenuPage
{
    public const string Quest = "Quest", Message = "Message", Hero = "Beside a hero", Map = "On a map", Learned = "Learned", Back = "Back", Leaving = "Leaving";

    /// <summary>
    /// Read when the label is filled, and shown as raw text without a localization key.
    /// </summary>
    private string _message = "Something has happened";

    public override string Name => "notices";

    protected override DebugElement[] Controls =>
    [
        new DebugButton("A quest is done", () =>
        {
            // Does nothing if there is no regular quest. Otherwise the first task of the first
            // quest jumps to its maximum.
            if (MadeUp.Menus.Player.questProgression.GetRegularQuestModels() is [var quest, ..]) Reach(quest, quest.Tasks()[0].MaxProgress());
        }),
        new DebugButton("Several quests", () =>
        {
            var quests = MadeUp.Menus.Player.questProgression.GetRegularQuestModels().ToList();
            // Integer division could give 0 for a task with a maximum of 1, so at least 1 is set;
            // a maximum of 5 gives 2.
            foreach (var quest in quests) Reach(quest, Math.Max(1, quest.Tasks()[0].MaxProgress() / 2));
            // The first quest gets a second notice for the rest: with a maximum of 10, the loop
            // sets 5 and this adds the other 5.
            if (quests is [var first, ..]) Reach(first, first.Tasks()[0].MaxProgress());
        }) { Note = "One after the other, and the first is done at last." },
        new DebugInput("Message", () => _message, to => _message = to),
        new DebugButton("Tell it", () => MadeUp.Menus.notificationView.ShowNotification(label => label.SetRawText(_message), MessageNotificationElement.MessageNotificationIconType.Default)),
    ];

    /// <summary>
    /// Takes the progress to be reached, not the gain, and touches only the quest's first task.
    /// </summary>
    private void Reach(IQuestModel quest, int progress)
    {
        // Has to be read before the progress is set, as the notice is given the gain: from 3 to 10
        // it is 7.
        var before = quest.Tasks()[0].CurrentProgress();
        MadeUp.Menus.Player.questProgression.CheatSetQuestTaskProgress(quest.Id, 0, progress);
        MadeUp.Menus.notificationView.ShowQuestNotification(quest, quest.Tasks()[0], progress - before);
    }

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Quest, menus =>
        {
            Grow(battles: 12);
            menus.viewCommandExecutor.ToHome(true);
            // Unlike the button, this needs at least one regular quest after Grow, as the index
            // fails on an empty list.
            var quest = menus.Player.questProgression.GetRegularQuestModels()[0];
            // No progress was made here, so the gain is 0.
            menus.notificationView.ShowQuestNotification(quest, quest.Tasks()[0], 0);
        }),
        (Message, menus =>
        {
            menus.viewCommandExecutor.ToHome(true);
            menus.notificationView.HandleGuildGiftingDonationReceived("upgHpC001", 2, "Orla");
        }),
        (Hero, menus =>
        {
            Grow(battles: 12);
            menus.viewCommandExecutor.ToHeroCollectionTab("sarmaVessant");
            // Needs at least one achievement, as First throws on an empty sequence.
            menus.notificationView.ShowAchievementNotification(menus.Player.AchievementProgression.GetAllAchievements().First());
        }),
        (Map, menus =>
        {
            Grow(battles: 12);
            menus.viewCommandExecutor.ToCampaign(true, KalnBattle.CampaignType.Standard);
            menus.notificationView.ShowNotification(label => KalnLocalization.Ui.Notification_AdditionalMissionsAmount(label, 2), MessageNotificationElement.MessageNotificationIconType.Quests);
        }),
        (Learned, menus =>
        {
            Grow(battles: 15);
            menus.viewCommandExecutor.ToHome(true);
            menus.viewCommandExecutor.ShowPostTutorialPopupIfNecessary();
        }),
        (Back, menus =>
        {
            menus.viewCommandExecutor.ToHome(true);
            menus.welcomeBackIntroPopup.Get()!.Show(new(Gifts, null));
        }),
        (Leaving, menus =>
        {
            menus.viewCommandExecutor.ToHome(true);
            menus.welcomeBackOutroPopup.Get()!.Show(new(Gifts, null, null, null));
        }),
    ];

    /// <summary>
    /// Builds a new list on each read, so the two welcome-back popups do not share one.
    /// </summary>
    private static List<Reward> Gifts => [Reward.ForResource(ResourceType.gold, 2_000), Reward.ForResource(ResourceType.gems, 150), Reward.ForResource(ResourceType.summoningToken, 3)];
}
