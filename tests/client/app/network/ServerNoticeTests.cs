/*
 * Checks what a player is told, and when, after the server has answered, stayed silent or asked
 * for new content. Connect builds GameServices on a faked line; services.Update lets the answer
 * in, and notice.Update has ServerNotice act on it. ComeDuringABattle runs one update in a battle
 * and one after it, since messages must wait for its end. The battle flags and
 * ForceUpdateContainer are static and outlive a test, so whoever uses them has to set or reset
 * them.
 */
using System.Net;
using System.Net.Sockets;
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
    /// <summary>
    /// Connect hands this out as the clock and adds one at each reading, so time passes without any
    /// waiting.
    /// </summary>
    private double _now;

    public ServerNoticeTests() => ContentTexts.Start(_folder);

    public void Dispose() => _world.Dispose();

    /// <summary>Whoever reads something else hears of it afterwards.</summary>
    [Theory]
    [InlineData("ok", ""), InlineData("recommend_client_update", "There is a new version"), InlineData("maintenance", "Back at noon"), InlineData(null, "game.example.org does not answer")]
    public void PlayersReadWhatTheServerHasSaidAtTheStart(string? status, string expected)
    {
        var menus = new KalnHomePage().Begin("Rich");
        // The custom message goes out with ok and recommend_client_update as well, yet the first
        // must show nothing and the second a text of the game's own. A null status makes the
        // server unreachable.
        var answer = status == null ? TransportAnswer.Unreachable : new(200, Encoding.UTF8.GetBytes(ServerJson.ToText(new { status, customMessage = "Back at noon" })));
        var services = Connect(answer);
        ServerNotice notice = new(menus, services);
        menus.viewCommandExecutor.ShowSettings();
        _world.Wait();
        // The first page waits as long as there may be an answer.
        Assert.False(notice.IsStartOver);
        for (var i = 0; i < 5; i++) services.Update();
        Assert.True(notice.IsStartOver);
        // The settings are still open, so this update has to hold the message back. Once they are
        // hidden, the battle is the next thing that must delay it.
        notice.Update();
        Assert.True(menus.messagePopup.Get()!.IsHidden());
        menus.PopupOnTop!.ImmediatelyHide();
        // Nor does it cover a battle.
        ComeDuringABattle(menus, notice.Update);
        KalnBasePopup popup = status == "recommend_client_update" ? menus.updateClientPopup.Get()! : menus.messagePopup.Get()!;
        Assert.Equal(expected == "", popup.IsHidden());
        if (expected != "") Assert.Contains(popup.GetInChildren<TextLabel>(), label => label.Text.StartsWith(expected, StringComparison.Ordinal));
        notice.Update();
        Assert.Equal(expected == "", popup.IsHidden());
    }

    /// <summary>A host of content that takes every question and answers none keeps nobody waiting.</summary>
    [Fact]
    public void TheGameBeginsWithoutContentThatDoesNotCome()
    {
        using TcpListener silent = new(IPAddress.Loopback, 0);
        // Port 0 lets the system pick a free one, which LocalEndpoint tells after Start. The
        // system completes the connection but no code here reads from it, so a request hangs
        // instead of failing at once.
        silent.Start();
        var folder = Directory.CreateTempSubdirectory("kaln-notice").FullName;
        ContentServices content = new(_folder, folder, EnvironmentData.For("game.example.org"), [$"http://{silent.LocalEndpoint}"], new NullLogger(), new TimeSource());
        content.Load();
        var services = Connect(new(200, """{"status": "ok", "latestGlobalGameConfigVersion": "newer"}"""u8.ToArray()), content);
        ServerNotice notice = new(new KalnHomePage().Begin("Rich"), services);
        for (var i = 0; i < 5; i++) services.Update();
        content.Update();
        // The wait has a limit: Wait(5) does not reach it, and with Wait(6) on top, 11 in all, the
        // start is over though no content has come.
        _world.Wait(5);
        Assert.False(notice.IsStartOver);
        _world.Wait(6);
        Assert.True(notice.IsStartOver);
        Directory.Delete(folder, true);
    }

    /// <summary>Who comes out of a long battle hears nothing of a server that is there again.</summary>
    [Fact]
    public void NobodyIsToldOfAServerThatHasComeBack()
    {
        var menus = new KalnHomePage().Begin("Rich");
        var services = Connect(TransportAnswer.Unreachable, later: new(200, """{"data": {"userId": "1", "sessionId": "2"}}"""u8.ToArray()));
        ServerNotice notice = new(menus, services);
        for (var i = 0; i < 10; i++) services.Update();
        Assert.True(services.connectionService.IsOnline());
        ComeDuringABattle(menus, notice.Update);
        Assert.True(menus.messagePopup.Get()!.IsHidden());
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
        // The progress stands at the first battle as soon as the answer is handled; the message
        // still waits for handler.Update outside a battle.
        Assert.Equal(1, page.Player.NextBattle);
        ComeDuringABattle(menus, handler.Update);
        Assert.Contains(menus.messagePopup.Get()!.GetInChildren<TextLabel>(), label => label.Text == HudTexts.Get("UI/Server_NoSuchUser"));
    }

    /// <summary>This version may not be played any more, also by somebody who goes from battle to battle. That it is not the newest on all of the player's devices is another reason.</summary>
    [Theory, InlineData("force_client_update", ForceUpdateReason.Global), InlineData("FORCE_CLIENT_UPDATE_OTHER_DEVICE", ForceUpdateReason.OtherDevice)]
    public void WhoeverMustUpdateReadsWhy(string status, ForceUpdateReason reason)
    {
        (ForceUpdateContainer.Reason, ForceUpdateContainer.Version) = (reason == ForceUpdateReason.Global ? ForceUpdateReason.OtherDevice : ForceUpdateReason.Global, null);
        var menus = new KalnHomePage().Begin("New");
        var services = Connect(new(200, Encoding.UTF8.GetBytes(ServerJson.ToText(new { status, customMessage = "2.4" }))));
        ServerNotice notice = new(menus, services);
        for (var i = 0; i < 5; i++) services.Update();
        // The answer has come and still the start is not over, so whoever must update is not let
        // past the first page.
        Assert.False(notice.IsStartOver);
        RunningBattle.IsBattleActive = true;
        notice.Update();
        KalnMainView.SetBattleNotRunning();
        // Both values were preset to something else, so they match only if this run has written
        // them. No update follows the battle, so they were written during it at the latest: a
        // forced update does not wait as messages do. The version is what came as customMessage.
        Assert.Equal((reason, "2.4"), (ForceUpdateContainer.Reason, ForceUpdateContainer.Version));
        Assert.True(menus.messagePopup.Get()!.IsHidden());
    }

    /// <summary>What the server wants to be there first is waited for, though not in a battle. Where there is no room for it the game goes on as it was.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void WhatMustBeThereIsWaitedFor(bool hasRoom)
    {
        var folder = Directory.CreateTempSubdirectory("kaln-notice").FullName;
        var (built, host) = (ContentBuild.Prepare(_folder), Path.Combine(folder, "host"));
        // A trailing space leaves the meaning of the JSON alone but changes its hash and length,
        // so the package counts as a new one.
        var (manifest, tiles) = (ContentManifest.Read(built), File.ReadAllText(Path.Combine(built, ContentBuild.Tiles)) + " ");
        var package = manifest.packages[ContentBuild.Tiles] = new(GameConfigFileValidator.GetVersion(tiles), Encoding.UTF8.GetByteCount(tiles));
        // The version is worked out from the manifest's text, so the new package has to be entered
        // first. The file name below carries the same version, or the manifest would not be found.
        var version = GameConfigFileValidator.GetVersion($"{manifest}");
        Directory.CreateDirectory(Path.Combine(host, "bundles"));
        File.WriteAllText(Path.Combine(host, "bundles", $"manifest_{version}.json"), $"{manifest}");
        File.WriteAllText(Path.Combine(host, "bundles", $"{package.hash}.json"), tiles);
        // A plain file of this name keeps a directory of the same name from being made, so the
        // download cannot be stored.
        if (!hasRoom) File.WriteAllText(Path.Combine(folder, "bundles"), "");

        ContentServices content = new(_folder, folder, EnvironmentData.For("game.example.org"), [host], new NullLogger(), new TimeSource());
        content.Load();
        var menus = new KalnHomePage().Begin("Rich");
        ServerNotice notice = new(menus, Connect(new(200, Encoding.UTF8.GetBytes("""{"status": "ok"}""")), content));
        content.Packages.Apply(new() { toManifestVersion = version, upgradeBehaviour = ManifestUpgradeBehaviour.FORCE_UPGRADE_IMMEDIATELY }, isStart: false, null);
        RunningBattle.IsBattleActive = RunningBattle.IsActive = true;
        notice.Update();
        Assert.False(menus.download.IsInstantiated());
        KalnMainView.SetBattleNotRunning();
        notice.Update();
        Assert.False(menus.download.Get()!.IsHidden());
        Beside.Wait(() => !content.IsBusy, content.Update);
        _world.Wait();
        Assert.Equal(hasRoom, content.Packages.Version == version);
        // The button to go on is there after a success. Without room the version does not change
        // and the button is absent.
        Assert.Equal(hasRoom, menus.download.Get()!.GetInChildren<Button>().Any(button => button.SceneObject.Name == "UI/DownloadScreen_Button_Continue"));
        Directory.Delete(folder, true);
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

    /// <param name="later">What all but the first request get, where that is something else.</param>
    private GameServices Connect(TransportAnswer answer, ContentServices? content = null, TransportAnswer? later = null)
    {
        var next = answer;
        var call = Answers.Create<ITransportCall>((operation, _) =>
        {
            // One call serves all requests, so the switch goes by answers taken. The first time,
            // answer gets the first value and next becomes later; from then on both are later.
            // Without later, next keeps its value and the same answer is repeated.
            if (operation != nameof(ITransportCall.TakeAnswer)) return null;
            (answer, next) = (next, later ?? next);
            return answer;
        });
        GameServices services = new(
            EnvironmentData.For("game.example.org"), null, _content, new(), new MockUserProgressionSave(), new TimeSource(), new NullLogger(), () => _now++, content);
        services.webSender.Line = _ => Answers.Create<IServerTransport>((_, _) => call);
        return services;
    }
}
