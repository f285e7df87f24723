/*
 * Lists the player's quests and achievements with buttons that change them through the quest
 * progression. Each read of Elements takes the held and the addable quests afresh, brings the
 * chosen positions back into range, and yields the controls for the chosen ones. Changes that are
 * done when the call returns go through Do, those that report their end through Ask; both lead to
 * a refresh of the menus. GetTasks and NameOf also serve the loyalty panel.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Finishes, replaces, adds and removes quests.</summary>
public sealed class DebugQuestsPanel : DebugPanel
{
    /// <summary>
    /// Positions in the lists of the last read, not ids: after a removal the same number stands for
    /// the next quest.
    /// </summary>
    private int _quest, _new, _achievement;

    /// <summary>Only quests whose names contain this text are listed.</summary>
    private string _search = "";

    public override string Name => "Quests";
    public override int Order => 14;
    public override bool IsThere => !IsInBattle && Menus.Player.FeatureUnlocker.HasUnlockedQuests();

    private IQuestProgression Quests => Menus.Player.questProgression;

    /// <summary>The player's own quests, then those of live events.</summary>
    private List<IQuestModel> Held => [.. Quests.GetRegularQuestModels(), .. Local.Data.liveEvents.liveEvents.SelectMany(it => Quests.GetLiveEventQuestModels(it.liveEventId))];

    private List<string> Others
    {
        get
        {
            // The names arrive through a callback, and the filter runs right after the call. Case
            // and outer spaces don't count, so " Win " finds "winter".
            List<string> names = [];
            Quests.CheatListQuestNames(names.AddRange);
            return names.FindAll(it => it.Contains(_search.Trim(), StringComparison.OrdinalIgnoreCase));
        }
    }

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            // Both lists are read once, so that choices and buttons agree on the positions. With
            // the third of three quests chosen (2) and one removed, the clamp gives 1. The inner
            // Math.Max keeps the upper bound at 0 for an empty list, as Math.Clamp throws if it
            // lies below the lower one.
            var (held, others) = (Held, Others);
            (_quest, _new) = (Math.Clamp(_quest, 0, Math.Max(0, held.Count - 1)), Math.Clamp(_new, 0, Math.Max(0, others.Count - 1)));
            if (held.Count > 0)
            {
                // The buttons below hold this quest, not the position; another choice reaches them
                // when Elements is read again.
                var quest = held[_quest];
                yield return new DebugChoice("Quest", held.ConvertAll(it => $"{NameOf(it)} ({it.Status()})"), () => _quest, index => _quest = index);
                foreach (var task in GetTasks(Quests, quest)) yield return task;
                yield return new DebugButton("Finish it", () => Do(() => Quests.CheatFinishQuest(quest.Id)));
                yield return new DebugButton("Claim it", () =>
                {
                    // The menu is hidden first, as it lies above other popups and would cover
                    // whatever the claim shows.
                    Menus.debugSettingsMenu.Hide();
                    Menus.viewCommandExecutor.ClaimQuest(quest, isCheat: true);
                }) { Note = "As if it were finished." };
                yield return new DebugButton("Replace it", () => Menus.viewCommandExecutor.CheatReplaceQuest(quest.Id));
                yield return new DebugButton("Take it away", () => Do(() => Quests.CheatRemoveQuest(quest.Id)));
                yield return new DebugButton("Finish all", () => Do(() => held.ForEach(it => Quests.CheatFinishQuest(it.Id))));
                yield return new DebugButton("Take all away", () => Ask("Deleting all quests", Quests.CheatClearQuests)) { Note = "But those of live events. New ones come with the next day." };
            }
            yield return new DebugHeading("Another one");
            yield return new DebugInput("Whose name holds", () => _search, text => _search = text);
            if (others.Count > 0)
            {
                yield return new DebugChoice("Which", others, () => _new, index => _new = index);
                // The name is looked up on the tap, in the list that the choice shows.
                yield return new DebugButton("Add it", () => Ask("Adding quest", then => Quests.CheatAddQuest(new(others[_new]), then)));
            }
            yield return new DebugButton("Add one with tasks of all kinds", () => Ask("Adding custom quest", Quests.CheatAddCustomQuest));
            var achievements = Menus.Player.AchievementProgression.GetAllAchievements().ToList();
            if (achievements.Count == 0) yield break;
            yield return new DebugHeading("Achievements");
            yield return new DebugChoice("Achievement", achievements.ConvertAll(it => $"{it.Id}"), () => _achievement, index => _achievement = index);
            yield return new DebugButton("Claim its next step", () =>
            {
                Menus.debugSettingsMenu.Hide();
                Menus.viewCommandExecutor.ClaimAchievement(achievements[_achievement].Id, null!, _ => { }, isCheat: true);
            }) { Note = "Whether or not it is reached." };
        }
    }

    /// <summary>Returns controls that set the progress of a quest's tasks.</summary>
    internal static IEnumerable<DebugElement> GetTasks(IQuestProgression quests, IQuestModel quest) => quests.GetQuestTasks(quest.Id).SelectMany((task, index) =>
    {
        // Labels count from 1, the index from 0: for a second task with a maximum of 5, "Complete
        // task 2" passes index 1 and progress 5.
        return new DebugElement[]
        {
            new DebugNumber($"Task {index + 1}, of {task.MaxProgress()}", 0, task.MaxProgress(), task.CurrentProgress, Set), new DebugButton($"Complete task {index + 1}", () => Set(task.MaxProgress())),
        };

        void Set(int progress) => quests.CheatSetQuestTaskProgress(quest.Id, index, progress);
    });

    internal static string NameOf(IQuestModel quest) => quest.Name().GetStringValue() ?? "";

    /// <summary>Asks for a change and says so, as the answer may take a moment.</summary>
    private void Ask(string what, Action<Action?> change)
    {
        Menus.viewCommandExecutor.ShowDevInfoNotification(what);
        // The refresh is handed over as the step to run afterwards; calling it here could show the
        // menus before the change is there.
        change(Menus.Refresh);
    }

    private void Do(Action change)
    {
        change();
        Menus.Refresh();
    }
}
