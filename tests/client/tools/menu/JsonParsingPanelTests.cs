/*
 * Drives a JsonParsingPanel without a network and reads the outcome from the colours in its text.
 * The test class registers itself as the appender of the global logger, so that failures to parse
 * can be found in _log, and Dispose takes that logger out again. A nested Server takes the place
 * of the panel's transport and answers with whatever text the test has set last.
 */
using System.Text;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class JsonParsingPanelTests : IDisposable, ILogAppender
{
    private const string Grey = "808080", Cyan = "00FFFF", Green = "00FF00", Red = "FF0000";

    private readonly World _world = new(new(540, 960));
    private readonly List<string> _log = [];

    public JsonParsingPanelTests()
    {
        Logger logger = new();
        logger.AddLogAppender(this, "test");
        QMLogger.SetLogger(logger);
    }

    public void Dispose()
    {
        QMLogger.SetLogger(null);
        _world.Dispose();
    }

    void ILogAppender.Log(string message, string stackTrace, QMLogType type, string? category, string? topic) => _log.Add(message);

    [Fact]
    public void SharedDocumentsShowWhetherTheyCanBeRead()
    {
        new SceneObject("Globals").Add<Globals>();
        (string? body, var asked) = ("", 0);
        JsonParsingPanel panel = new();
        // The lambda reads body only when an answer is taken, so each download gets the text of
        // that moment, and asked counts how often that happens.
        panel.Sender.Line = _ => new Server(() => (asked++, body).body);
        panel.Elements.OfType<DebugInput>().Single().Set("https://documents.example.org/?id=1&export=download");

        Assert.Equal((Green, Green), Download("""{ "clientGameConfig": {} }"""));
        // The same text as just before turns the first colour cyan; a changed text makes it green
        // again.
        Assert.Equal((Cyan, Green), Download("""{ "clientGameConfig": {} }"""));
        Assert.Equal((Green, Red), Download("{}"));
        Assert.Equal((Green, Red), Download("{"));
        Assert.Contains(_log, it => it.StartsWith("Failed to deserializegame config json: ", StringComparison.Ordinal));
        Assert.Equal((Red, Red), Download(null));

        panel.Elements.OfType<DebugChoice>().Single().Set((int)ParseMode.UserProgressionData);
        panel.Elements.OfType<DebugInput>().Single().Set("https://documents.example.org/?id=2&export=download");
        Assert.Equal((Green, Green), Download(SavedDataJson.Serialize(new UserProgressionData())));

        (string Received, string Read) Download(string? text)
        {
            (body, asked) = (text, 0);
            // The second call comes while the first download is under way and must not lead to a
            // second answer, hence the count of 1 below.
            panel.DownloadAndParse();
            panel.DownloadAndParse();
            // Shown needs exactly two '#' in the text and takes the six digits after each. Any
            // other number gives a pair of nulls, which equals no expected pair.
            Assert.Equal((Grey, Grey), Shown());
            _world.Step(0.1f);
            Assert.Equal(1, asked);
            return Shown();
        }

        (string, string) Shown() => panel.Elements.OfType<DebugText>().Single().Now().Split('#') is [_, var received, var read] ? (received[..6], read[..6]) : default;
    }

    private sealed class Server(Func<string?> answer) : IServerTransport, ITransportCall
    {
        public ITransportCall Send(TransportRequest request) => this;
        /// <summary>
        /// Only null means that nobody answered; broken JSON still arrives with status 200.
        /// </summary>
        public TransportAnswer TakeAnswer() => answer() is { } text ? new(200, Encoding.UTF8.GetBytes(text)) : TransportAnswer.Unreachable;
        public void ForceTimeout() { }
        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => throw new NotSupportedException();
    }
}
