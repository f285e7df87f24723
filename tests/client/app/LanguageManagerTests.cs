using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LanguageManagerTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>This device speaks German. Whoever comes from one that knows more languages keeps what can be read here.</summary>
    [Theory, InlineData("en", "en", "en"), InlineData("xx", "de", ""), InlineData("", "de", "de")]
    public void ThePlayersLanguageComesAlongToAnotherDevice(string saved, string spoken, string told)
    {
        KalnLocalization.Languages.Init(Path.GetDirectoryName(ContentFolder.Of("game"))!, ContentTexts.English);
        KalnLocalization.Languages.ChangeLanguage("de");
        List<string> heard = [];
        var player = Answers.Create<IPlayerProgressionData>((operation, given) =>
        {
            // The parameter itself serves as the store, so the test can read from it what was
            // saved last.
            if (operation == nameof(IPlayerProgressionData.SetLanguageCode)) saved = (string)given[0];
            return operation == nameof(IPlayerProgressionData.GetLanguageCode) ? saved : null;
        });
        var server = Answers.Create<IGameEventService>((operation, given) =>
        {
            if (operation == nameof(IGameEventService.SetLanguageCode)) heard.Add((string)given[0]);
            return null;
        });
        _ = new LanguageManager(server, player, Placeholder.Of<ITracking>(), new MockUserProgressionSave());
        // An unknown "xx" leaves the device's German in use but tells the server nothing, while an
        // empty one is filled with "de" and told.
        Assert.Equal((spoken, told), (Terms.Language, string.Join(' ', heard)));

        // What is chosen from now on counts everywhere.
        var other = spoken == "de" ? "en" : "de";
        KalnLocalization.Languages.ChangeLanguage(other);
        Assert.Equal((other, other), (saved, heard[^1]));
    }
}
