/*
 * Checks SynchronousNetwork, the message layer of live matches, without any real connection. A
 * fake controller keeps each text that is sent in _sent, and incoming messages are passed as raw
 * JSON to HandleOnMessageFromConnectionReceived. The constructor runs Init before Connect, which
 * gives the user id that outgoing messages carry. A fixed clock makes whole messages comparable,
 * and a second time source, moved by hand, drives the test of long searches.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public class SynchronousNetworkTests
{
    /// <summary>
    /// Each method leads back to one fixed moment, whose 123 appears again as the timestamp in the
    /// expected messages. Change both together.
    /// </summary>
    private sealed class Clock : ITimeSource
    {
        public Timestamp<Milliseconds, Server> GetServerTime() => GetServerTimeUtcAsDateTime().ToMillisecondTimestamp<Server>();
        public DateTime GetCurrentTimeUtcAsDateTime<TEnv>() where TEnv : IEnvironment => GetServerTimeUtcAsDateTime();
        public DateTime GetServerTimeUtcAsDateTime() => new(123, DateTimeKind.Utc);
        public DateTime CurrentClientTimeUtc() => GetServerTimeUtcAsDateTime();
    }

    /// <summary>
    /// Holds the texts in the order of sending, so the indexes used below follow the order of the
    /// calls.
    /// </summary>
    private readonly List<string> _sent = [];
    private readonly TestLog _log = new();
    private readonly SynchronousNetwork _network;

    public SynchronousNetworkTests()
    {
        // The text given here is the one that Sign puts in front of its input, so the two must
        // stay equal.
        _network = new(_log, "fourteen chars") { Secret = "own" };
        _network.Init(Fake<IConnectionController>.New().On(nameof(IConnectionController.Send), arguments =>
        {
            _sent.Add((string)arguments[0]!);
            return true;
        }).Object, new Clock());
        // Connecting sends nothing by itself, so the first entry in _sent belongs to the test.
        _network.Connect("me");
    }

    /// <summary>
    /// Rebuilds the value of the field g: MD5 over the shared text, then the message type, the user
    /// id and the payload exactly as written. A null payload adds nothing.
    /// </summary>
    private static string Sign(string text) => Md5.CreateMd5("fourteen chars" + text);

    [Fact]
    public void MessagesHaveTheFormThatTheServiceReads()
    {
        _network.PlayerReady();
        _network.PlayGame("Name", new("face", "frame"), ["a", "b"], null, new() { matchToken = "t", battleVersion = "1", configVersion = "2", rarityBid = UnitRarity.Epic });
        _network.CancelGame();
        // The returned id is handed to ResendAction, so that a repeat carries the same event id as
        // the first sending.
        var id = _network.SendAction(3, 4, new EndTurnMessage(), new EndTurnMetaDataDto { millisSpent = 5 }, 6, "H", true);
        _network.ResendAction(3, 4, new EndTurnMessage(), null, 6, "H", true, id);
        _network.GetGameActions(7);
        // The ids are made anew in each run, so they are read back from the messages and put into
        // the expected texts.
        string[] events = [.. _sent.Select(text => SyncMessageFormat.Read<SyncMessageDto>(text)!.eventId!)];

        // No match is something else than an empty one.
        Assert.Equal($$"""{"type":"PlayerReady","payload":null,"userId":"me","matchId":null,"timestamp":123,"eventId":"{{events[0]}}","g":"{{Sign("PlayerReadyme")}}","secret":"own"}""", _sent[0]);
        // The order and spelling of the fields matter twice: the whole text is compared, and the
        // signature is computed over it.
        const string Search = """
            {"matchId":"","matchToken":"t","battleVersion":"1","player":{"userId":"me","name":"Name","avatar":"face","avatarFrameId":"frame","units":["a","b"],"machineOfWar":null,"unitDetails":null,"ammo":0},"configVersion":"2","multiConfigVersion":null,"category":0,"rarityBid":"Epic","abort":true,"startActionIndex":0,"overrideTurnTime":null,"overrideTimeBank":null,"overrideRuleset":null,"overrideMapId":null}
            """;
        Assert.Equal($$"""{"type":"PlayGame","payload":{{Search}},"userId":"me","matchId":"","timestamp":123,"eventId":"{{events[1]}}","g":"{{Sign("PlayGameme" + Search)}}"}""", _sent[1]);
        Assert.Contains("\"matchId\":\"\"", _sent[2]);
        // The action travels as JSON within a JSON string, hence the escaped quotes. The first two
        // arguments of SendAction, 3 and 4, become clientActionIndex and clientSequenceIndex.
        Assert.Contains(
            """{"actionIndex":0,"clientSequenceIndex":4,"clientActionIndex":3,"turn":6,"hash":"H","skipGameAction":true,"action":{"MessageType":6,"MessageJson":"{\"Name\":\"EndTurnMessage\"}"},"metaData":{"millisSpent":5},"responseData":null}""",
            _sent[3]);
        Assert.Equal((id, id), (events[3], events[4]));
        Assert.Contains("""{"fromActionIndex":7,"actions":null,"gameEnded":null}""", _sent[5]);
    }

    [Fact]
    public void AMatchIsReadAsItIsAnnounced()
    {
        SyncMatchDefinition? match = null;
        _network.OnCreateGameReceived += found => match = found;
        // The search has to come first: the announcement names neither config nor battle hash, and
        // the match takes both from the versions given here.
        _network.PlayGame("", default, [], null, new() { battleVersion = "hash", configVersion = "config" });
        // The own player is second in the list, so youArePlayer1 is false and the ammo of 3 is the
        // opponent's. The rarity is written in lower case and the rule set as a number, and both
        // must still be understood.
        _network.HandleOnMessageFromConnectionReceived("""
            {"type":"CreateGame","payload":{"matchId":"m","players":[{"userId":"other","ammo":3},{"userId":"me"}],"seed":9,"mapId":"map","rarityCap":"legendary","actions":[],"turnSeconds":30,"ruleset":3}}
            """);
        Assert.Equal(
            ("m", "config", "hash", false, UnitRarity.Legendary, SyncPvpRuleSet.Territories, 3, 30),
            (match!.matchId, match.config, match.battleHash, match.youArePlayer1, match.rarityCap, match.ruleset, match.Player1.ammo, match.turnSeconds));
    }

    [Fact]
    public void AfterAMessageThatCannotBeReadAllActionsAreAskedForOnce()
    {
        List<int> actions = [];
        _network.OnGetGameActionsReceived += (all, _, _) => actions.AddRange(all.Select(action => action.actionIndex));
        // Without a handler the network would give up the announced match, as the last test shows.
        _network.OnCreateGameReceived += static _ => { };
        // Broken text before any match leads to no request.
        _network.HandleOnMessageFromConnectionReceived("{\"type\":");
        Assert.Empty(_sent);
        _network.HandleOnMessageFromConnectionReceived("""{"type":"CreateGame","payload":{"matchId":"m","players":[{"userId":"a"},{"userId":"b"}],"mapId":"map"}}""");
        _network.HandleOnMessageFromConnectionReceived("""{"type":"GameActionPersisted","payload":{"actionIndex":0},"eventId":"1"}""");
        // The payload is a number instead of an action, so this event cannot be read and the list
        // of actions is requested.
        _network.HandleOnMessageFromConnectionReceived("""{"type":"GameActionPersisted","payload":7,"eventId":"2"}""");
        Assert.Single(_sent, text => text.Contains("GetGameActions"));
        _network.HandleOnMessageFromConnectionReceived("""
            {"type":"GetGameActions","payload":{"actions":[{"eventId":"1","payload":{"actionIndex":0}},{"eventId":"2","payload":{"actionIndex":1,"action":{"MessageType":6,"MessageJson":"{\"Name\":\"EndTurnMessage\"}"}}}]}}
            """);
        // Event 1 had already arrived and is left out. Event 2 could not be read the first time,
        // so it must not count as received, and its action comes through now.
        Assert.Equal([1], actions);
    }

    /// <summary>
    /// Time moves only when a test changes Passed. With a frequency of 1000, one unit is one
    /// millisecond.
    /// </summary>
    private sealed class Steps : TimeProvider
    {
        public long Passed;
        public override long TimestampFrequency => 1000;
        public override long GetTimestamp() => Passed;
    }

    /// <summary>If the service's first word after a long search counted as a new connection, the search would begin again, and end the match that was found.</summary>
    [Fact]
    public void ASearchMayLastAsLongAsItTakes()
    {
        const string Found = """{"type":"CreateGame","payload":{"matchId":"m","players":[{"userId":"me"},{"userId":"b"}],"mapId":"map"}}""";
        Steps time = new();
        SynchronousNetwork network = new(_log, "", time);
        network.Init(Fake<IConnectionController>.New().On(nameof(IConnectionController.Send), arguments =>
        {
            _sent.Add((string)arguments[0]!);
            return true;
        }).Object, new Clock());
        var (connections, matches) = (0, 0);
        network.OnConnectionChanged += isConnected => connections++;
        // Assigned rather than added, so that setting it to null further down leaves no handler at
        // all.
        network.OnCreateGameReceived = _ => matches++;
        network.HandleOnConnectionStatusChanged(ConnectionStatus.Connected);
        // The first match is counted before the search, which is why two are expected in the end.
        network.HandleOnMessageFromConnectionReceived(Found);
        network.PlayGame("", default, [], null, new());
        // Makes 50 seconds of silence in steps of 500 milliseconds, with an update after each, so
        // a timeout would have many chances to strike.
        for (var i = 0; i < 100; i++)
        {
            time.Passed += 500;
            network.FixedUpdate();
        }
        network.HandleOnMessageFromConnectionReceived(Found);
        // One connection means that the silence was not taken for a lost line; a second change
        // would have raised the count.
        Assert.Equal((1, 2), (connections, matches));

        // Whoever has cancelled the search does not let the other one wait.
        network.OnCreateGameReceived = null;
        network.HandleOnMessageFromConnectionReceived(Found.Replace("\"m\"", "\"late\""));
        // With nobody listening, the network answers by itself with one surrender, and it must
        // name the new match and not the earlier one.
        Assert.Contains("\"matchId\":\"late\"", Assert.Single(_sent, text => text.Contains("SurrenderGame")));
    }
}
