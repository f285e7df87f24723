using System.Text;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ServerNoticeTests : IDisposable
{
    private static readonly string _folder = Path.GetDirectoryName(ContentFolder.Of("game"))!;
    private static readonly GameContent _content = GameContent.Load(_folder);

    private readonly World _world = new(new(540, 960));
    private double _now;

    public ServerNoticeTests() => ContentTexts.Start(_folder);

    public void Dispose() => _world.Dispose();

    /// <summary>Whoever reads something else hears of it afterwards.</summary>
    [Theory]
    [InlineData("ok", ""), InlineData("recommend_client_update", "There is a new version"), InlineData("maintenance", "Back at noon"), InlineData(null, "game.example.org does not answer")]
    public void PlayersReadWhatTheServerHasSaidAtTheStart(string? status, string expected)
    {
        var menus = new KalnHomePage().Begin("Rich");
        var answer = status == null ? TransportAnswer.Unreachable : new(200, Encoding.UTF8.GetBytes(ServerJson.ToText(new { status, customMessage = "Back at noon" })));
        var services = Connect(answer);
        ServerNotice notice = new(menus, services);
        menus.viewCommandExecutor.ShowSettings();
        _world.Wait();
        for (var i = 0; i < 5; i++) services.Update();
        notice.Update();
        Assert.True(menus.messagePopup.Get()!.IsHidden());
        menus.PopupOnTop!.ImmediatelyHide();
        // Nor does it cover a battle.
        ComeDuringABattle(menus, notice.Update);
        var popup = menus.messagePopup.Get()!;
        Assert.Equal(expected == "", popup.IsHidden());
        if (expected != "") Assert.Contains(popup.GetInChildren<TextLabel>(), label => label.Text.StartsWith(expected, StringComparison.Ordinal));
        notice.Update();
        Assert.Equal(expected == "", popup.IsHidden());
    }

    /// <summary>The server was set up anew, and nobody should wonder where everything has gone.</summary>
    [Fact]
    public void WhoeverTheServerDoesNotKnowIsToldSo()
    {
        KalnHomePage page = new();
        var menus = page.Begin("Rich");
        AppStartAndConnectionResponseHandler handler = new(page.Player.Progression, Connect(TransportAnswer.Unreachable));
        handler.SetMenuSystems(menus);
        handler.OnConnectCompleted(new() { errorCode = "no_such_user" });
        Assert.Equal(1, page.Player.NextBattle);
        ComeDuringABattle(menus, handler.Update);
        Assert.Contains(menus.messagePopup.Get()!.GetInChildren<TextLabel>(), label => label.Text == HudTexts.Get("UI/Server_NoSuchUser"));
    }

    /// <summary>It is told when the battle is over.</summary>
    private void ComeDuringABattle(MenuSystems menus, Action update)
    {
        RunningBattle.IsBattleActive = true;
        update();
        KalnMainView.SetBattleNotRunning();
        Assert.True(menus.messagePopup.Get()!.IsHidden());
        update();
        _world.Wait();
    }

    private GameServices Connect(TransportAnswer answer)
    {
        var call = Answers.Create<ITransportCall>((operation, _) => operation == nameof(ITransportCall.TakeAnswer) ? answer : null);
        GameServices services = new(
            EnvironmentData.For("game.example.org"), null, _content, new(), new MockUserProgressionSave(), new TimeSource(), new NullLogger(), () => _now++);
        services.webSender.Line = _ => Answers.Create<IServerTransport>((_, _) => call);
        return services;
    }
}
