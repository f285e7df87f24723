/*
 * Checks that a message the player has just sent becomes the last one shown in the guild chat. The
 * test prepares a player with battles won and a guild, opens the game, travels seven days ahead
 * and goes to the chat tab. It then types and sends two messages in turn, reading the order of the
 * visible chat widgets after each.
 */
using Engine;
using Engine.Views;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class ChatOrderTests : IDisposable
{
    /// <summary>
    /// The time travel is static state and would outlast the test's world, so it is set back even
    /// when an assertion fails.
    /// </summary>
    public void Dispose() => TimeManager.SetTimeTravel(0, null);

    /// <summary>Also after days without a look at it, when much has been said.</summary>
    [Fact, Trait("Category", "Slow")]
    public void WhatThePlayerSaysStandsAtTheEndOfTheChat()
    {
        using var world = GameWorld.Open();
        GameContent content = GameContent.Load(Folders.Content);
        LocalPlayer player = new(content, folder: null);
        MadeUpPlayer.WinBattles(player, 30);
        MadeUpPlayer.JoinGuild(player);
        KalnApplication.Open(content, player);
        NewPlayerTests.Tap(world, "UI/Tabs_Battle");
        player.Travel(TimeSpan.FromDays(7));
        Globals.Get().menuSystems.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat);
        Assert.NotNull(NewPlayerTests.Await(world, "UI/GuildsScreen_Chat_Send"));
        // 300 steps of 1/30 second give the chat ten seconds of game time before the first message
        // is written.
        for (int i = 0; i < 300; i++) world.Step(1 / 30f);
        foreach (string words in new[] { "first words", "second words" })
        {
            SceneObject.FindAll<InputField>().Single(it => it.SceneObject.Name == "UI/GuildsScreen_Chat_Write").Text = words;
            NewPlayerTests.Tap(world, "UI/GuildsScreen_Chat_Send");
            for (int i = 0; i < 20; i++) world.Step(1 / 30f);
            List<string> order = Order();
            Assert.True(order[^1].Contains(words, StringComparison.Ordinal), string.Join('\n', order));
        }

        // The sibling index gives the order. Widgets that are not active are left out, as they
        // could otherwise take the last place.
        static List<string> Order() => [.. SceneObject.FindAll<ChatMessageWidget>().Where(it => it.ActiveAndEnabled).OrderBy(it => it.Transform.SiblingIndex)
            .Select(it => string.Join(" | ", it.GetInChildren<TextLabel>().Select(label => label.Text)))];
    }
}
