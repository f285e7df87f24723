/*
 * Checks that a player opened from copies of the saved files answers as the running one does, and
 * that newer content taken in while running gives the same answers as a start with it. OpenAgain
 * copies the diary's folder for each player it opens, so the diary's own player goes on
 * undisturbed. Ask gathers all answers by question, and Report hands those that differ to Check.
 * The newer content is built once and shared.
 */
using KalnClient;
using KalnMeta;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

/// <summary>Now and then the game is opened again, and newer rules come while it runs. Each time it answers as it should.</summary>
public sealed partial class ProgressDiaryTests
{
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>Nearly every number is another one. What is open to a player changes only with the next start.</summary>
    private static readonly Lazy<GameContent> _newer = new(() =>
    {
        // The changed config has to be a file because Load takes a path. The folder goes away once
        // the content has been loaded.
        var file = Path.Combine(Directory.CreateTempSubdirectory("kaln-newer").FullName, "game.json");
        var built = ContentBuild.Prepare(Folders.Content);
        File.WriteAllText(file, Change(File.ReadAllText(Path.Combine(built, ContentBuild.GameConfig))));
        var newer = GameContent.Load(Folders.Content, file, GameContent.ReadGlobal(Change(File.ReadAllText(Path.Combine(built, ContentBuild.GlobalConfig)))));
        Directory.Delete(Path.GetDirectoryName(file)!, true);
        return newer;

        static string Change(string text)
        {
            var document = JToken.Parse(text);
            // Adds one to whole numbers from 3 to 999,999,999, so 3 becomes 4 while 2 stays.
            // "nlock" matches both Unlock and unlock in a path. ToList ends the search before the
            // first value is changed.
            foreach (var number in document.SelectTokens("$..*").OfType<JValue>().Where(it => it.Type == JTokenType.Integer && (long)it is > 2 and < 1_000_000_000 && !it.Path.Contains("nlock") && !it.Path.Contains("powerLevelRequirement")).ToList()) number.Value = (long)number + 1;
            return document.ToString(Formatting.None);
        }
    });

    private void OpenAgain(int round)
    {
        // The players opened below read copies of the files in _folder, so these must hold the
        // latest state first.
        Player.Keep();
        var folder = Directory.CreateTempSubdirectory("kaln-again").FullName;
        var again = Open("again", _content);
        // A question that only one of the two was asked is passed over. Among the others, each
        // differing answer is an entry.
        Report("Restart", Ask(Player), Ask(again));
        // The same player now takes the newer content without a restart, and is then measured
        // against one that starts with it from the same files.
        again.TakeContent(_newer.Value);
        again.Services.Settle();
        Report("NewerRules", Ask(Open("newer", _newer.Value)), Ask(again));
        Directory.Delete(folder, true);

        LocalPlayer Open(string name, GameContent content)
        {
            // A folder for each keeps the players from writing over each other's files or the
            // diary's.
            var own = Directory.CreateDirectory(Path.Combine(folder, name)).FullName;
            foreach (var file in Directory.GetFiles(_folder)) File.Copy(file, Path.Combine(own, Path.GetFileName(file)));
            LocalPlayer player = new(content, own, new(Random: new TestRandom(), Now: () => 0));
            player.Progression.FeatureUnlocker.ForceDownloadDLC();
            player.Services.Settle();
            return player;
        }

        // Some other events, items and the like are asked about by then.
        void Report(string when, Dictionary<string, string> expected, Dictionary<string, string> answers) =>
            Check($"{round} {when}", expected.Where(it => answers.TryGetValue(it.Key, out var answer) && answer != it.Value).Select(it => $"{it.Key}: {answers[it.Key]}, not {it.Value}"));

        Dictionary<string, string> Ask(LocalPlayer player)
        {
            // Both sides use the keeper's clock, so that times answered as distances agree.
            // Repeated questions are dropped because ToDictionary would throw on them.
            PlayerQuestions questions = new(() => player, () => _keeper.Now);
            return questions.Ask().Concat(questions.AskAboutAll().Select(it => KeyValuePair.Create($"{it.Feature}.{it.Question}", it.Answer))).DistinctBy(it => it.Key).ToDictionary();
        }
    }
}
