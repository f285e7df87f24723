/*
 * Builds the debug menu's page of kept reports and recent battles, and starts replays from it.
 * Elements is an iterator that reads reports and battles anew at each enumeration, while its
 * buttons act later on what was read then. A tapped report is shared first, and its replay is
 * offered only if it has one and no battle is running. Play is the common way into the replay
 * scene.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>Lists testers' reports with the battles that belong to them.</summary>
public sealed class ReportsPanel : DebugPanel
{
    private const int Most = 30;

    private int _battle;

    public override string Name => "Reports";
    public override int Order => 8;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            yield return new DebugButton("Write a report", () =>
            {
                Menus.debugSettingsMenu.Hide();
                Menus.viewCommandExecutor.ShowBugReportWindow();
            });
            var reports = ReportingTool.List();
            yield return new DebugHeading(reports.Count == 0 ? "No reports yet" : "Kept on this device");
            foreach (var report in reports.Take(Most))
                yield return new DebugButton(report.Title, () =>
                {
                    Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, report.Folder);
                    // The replay file is read and deserialized only once the player has agreed,
                    // not while the list is built.
                    if (report.Replay != null && !IsInBattle)
                        Menus.messagePopup.Get()!.Show("Its path is on the clipboard. Do you want to see the battle?", cancel: true,
                            okCallback: () => Play(Menus, ReplaySerializer.DeserializeReplay(File.ReadAllText(report.Replay)).Replay));
                    else Menus.messagePopup.Get()!.Show("Its path is on the clipboard.");
                }) { IsWide = true };
            var battles = ReplayFiles.LoadLastReplays();
            if (battles.Count == 0) yield break;
            battles.Reverse();
            // The choice is kept in a field while the list may shrink between two enumerations:
            // index 7 with 5 battles becomes 4. The exit on an empty list keeps the limit from
            // being -1.
            _battle = Math.Min(_battle, battles.Count - 1);
            yield return new DebugHeading("Battles that were fought here");
            yield return new DebugChoice("Battle", battles.ConvertAll(it => it.Name), () => _battle, index => _battle = index);
            yield return new DebugButton("Copy its recording", () => Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, battles[_battle].Content))
                { Obstacle = () => battles[_battle].Content == "" ? "Nothing of this battle was kept." : null };
        }
    }

    /// <summary>Plays a recording step by step, as far as possible.</summary>
    internal static void Play(MenuSystems menus, Replay? replay)
    {
        // Both a missing replay and one that the scene refuses end in a message, with the debug
        // menu still open.
        if (replay == null || !ReplayScene.CanBegin(replay))
        {
            menus.messagePopup.Get()!.Show("This battle cannot be played.");
            return;
        }
        menus.debugSettingsMenu.Hide();
        ReplayScene.Start(replay, ReplayStart.Steps, KalnScene.KalnMeta);
    }
}
