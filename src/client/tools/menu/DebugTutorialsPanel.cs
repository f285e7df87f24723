namespace KalnClient;

/// <summary>Plays the sounds and texts of tutorials for their authors, and starts a tutorial at any time.</summary>
public sealed class DebugTutorialsPanel : DebugPanel
{
    private int _chosen;

    public override string Name => "Tutorials";
    public override int Order => 41;
    public override bool IsThere => Tutorials is { All.Count: > 0 };

    private static TutorialManager? Tutorials => (Globals.Get()?.tutorialManager as WrappedTutorialManager)?.Target as TutorialManager;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            if (Tutorials is not { All: { Count: > 0 } all } manager) return [];
            var chosen = all[_chosen = Math.Clamp(_chosen, 0, all.Count - 1)];
            var lines = chosen.GetConversation();
            return
            [
                new DebugText(() => manager.Tutorial is { } running ? $"{running.id} runs, at its step {running.HighlightTutorial + 1} of {running.modals.Count}" : "None runs"),
                new DebugChoice("Tutorial", [.. all.Select(it => it.id)], () => _chosen, index => _chosen = index),
                .. lines.Count == 0 ? Array.Empty<DebugElement>() :
                [
                    new DebugButton("Hear it", () => Do(() => Menus.tutorialPopupDialogue.Get()!.Show(lines, default, null, null))) { Note = "All that is said in it, whatever the player does." },
                ],
                new DebugButton("Begin it", () => Do(() =>
                {
                    manager.Destroy();
                    manager.StartTutorial(chosen, 0, out _, null, null);
                })) { Note = "It waits for its page, or for its moment in a battle.", IsDangerous = true },
                new DebugButton("End the one that runs", manager.SkipTutorial),
                new DebugToggle("Show where taps pass", () => TutorialVignette.showDebugInputArea, isOn =>
                {
                    TutorialVignette.showDebugInputArea = isOn;
                    foreach (var vignette in Engine.SceneObject.FindAll<TutorialVignette>()) vignette.UpdateInputBlockerDebugArea();
                }) { Note = "Beside these places a step catches them." },
                new DebugHeading("What it says"), new DebugText(() => string.Join("\n", lines.SelectMany(it => it.LocalizationKeys).Select(KalnLocalization.Translate))),
            ];
        }
    }

    private void Do(Action begin)
    {
        Menus.debugSettingsMenu.Hide();
        begin();
    }
}
