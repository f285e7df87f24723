/*
 * Checks both consumers of a StreamDispatcher: StreamCache, which turns groups and steps into
 * text, and MessageGenerator, which turns them into a tree of messages. The test class is itself
 * the receiver of both and collects roots, lines and messages in lists. Tests feed the stream
 * through Open, Step and FinishGroup, and each opened group must be finished, since a root arrives
 * only when its outermost group closes. The later tests search, play and prune the tree that Tree
 * builds.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class OutputStreamTests : IMessageProcessor, IStreamCacheListener
{
    private const EntityId None = EntityId.NO_ENTITY;
    private readonly List<IMessage> _messages = [];
    private readonly List<string> _roots = [];
    private readonly List<string> _lines = [];
    private readonly StreamDispatcher _stream = new();

    public OutputStreamTests()
    {
        var cache = new StreamCache();
        cache.AddListener(this);
        _stream.Subscribe(cache);
        // Subscribed twice on purpose: the text is still expected once, so a repeated subscription
        // must have no effect.
        _stream.Subscribe(cache);
        _stream.Subscribe(new MessageGenerator(this));
    }

    void IMessageProcessor.Enqueue(IMessage message) => _messages.Add(message);
    void IStreamCacheListener.OnStreamCacheRootGroupFinished(string group) => _roots.Add(group);
    void IStreamCacheListener.OnStreamCacheLineAdded(string line) => _lines.Add(line);

    private void Open(GroupType type, string source = "") => _stream.StartGroup(type, None, source, null);
    private void Step(StepType type, EntityId entity = None) => _stream.Action(type, entity, []);

    /// <summary>Devices compare this text, so every blank of it counts.</summary>
    [Fact]
    public void WritesTheStreamAsText()
    {
        // A null source or target is written as nothing after the equals sign, whereas the target
        // 0 below is written as NO_ENTITY.
        _stream.StartGroup(GroupType.User_MoveUnit, (EntityId)12, null, null);
        // The tags are given in the opposite order to the expected text, so the writer must order
        // them itself and not follow insertion.
        _stream.Action(StepType.ChangePosition, (EntityId)12, new() { [TagKey.Is_Last_Tile] = 1, [TagKey.Unit_Foot_Tile_Id_1] = 57 });
        _stream.StartGroup(GroupType.Ability_Power, None, "NormalAttack", 0);
        _stream.FinishGroup();
        Assert.Empty(_roots);
        _stream.FinishGroup();
        // The empty last line supplies the final line break, and ReplaceLineEndings keeps the
        // comparison independent of how the source was checked out.
        string text = """
            Group=User_MoveUnit Entity=12 Source= InitialTarget=
                Action=ChangePosition Entity=12
                    Tag=Unit_Foot_Tile_Id_1:57
                    Tag=Is_Last_Tile:1
                Group=Ability_Power Entity=NO_ENTITY Source=NormalAttack InitialTarget=NO_ENTITY
                Finish_Group
            Finish_Group

            """.ReplaceLineEndings("\n");
        Assert.Equal([text], _roots);
        // Lines arrive with their own indentation and line break, so joining them without a
        // separator gives the root text.
        Assert.Equal(text, string.Concat(_lines));
        // A step outside any group is a root of its own and is reported at once.
        Step(StepType.Info);
        Assert.Equal("Action=Info Entity=NO_ENTITY\n", _roots[1]);
    }

    [Fact]
    public void HandsOverOutermostMessagesOnly()
    {
        Step(StepType.Info);
        Open(GroupType.User_UseAbility);
        Open(GroupType.Attack);
        _stream.FinishGroup();
        // The one message is the step; closing the inner group hands over nothing.
        Assert.Single(_messages);
        _stream.FinishGroup();
        Assert.Null(_messages[0].RootParent);
        Assert.Equal("/Info_Step(Entity: NO_ENTITY Tags: [] Executed: False)", _messages[0].GetPath());
        Assert.Equal(0, _messages[1].Group!.Count()); // the empty group inside has gone
        // A group with nothing left to play counts as executed.
        Assert.True(_messages[1].WasExecuted);
    }

    /// <summary>info, attack (damage, ability B (heal)), loot within ability A</summary>
    private GroupMessage Tree()
    {
        Open(GroupType.Ability_Power, nameof(ActiveAbilityType.NormalAttack));
        Step(StepType.Info);
        Open(GroupType.Attack);
        Step(StepType.UnitDamaged, (EntityId)5);
        Open(GroupType.Ability_Power, "B");
        Step(StepType.HealInfo);
        _stream.FinishGroup();
        _stream.FinishGroup();
        Step(StepType.LootInfo);
        _stream.FinishGroup();
        // Index 0 is this tree only if nothing was streamed before, so call Tree once and first.
        // The root's messages are then info (0), attack (1) and loot (2).
        return _messages[0].Group!;
    }

    [Fact]
    public void FindsMessagesLevelByLevel()
    {
        var root = Tree();
        // Both steps of the root come before those inside the attack; going depth first would put
        // LootInfo last.
        Assert.Equal(
            [StepType.Info, StepType.LootInfo, StepType.UnitDamaged, StepType.HealInfo],
            root.GetStepMessagesRecursively(constraint: null).Select(step => step.Type));
        var attack = root.GetGroupMessage(GroupType.Attack)!;
        var ability = attack.GetGroupMessages([GroupType.Ability_Power]).Single();
        // The path joins the sources of the enclosing ability groups and leaves out the attack
        // between them.
        Assert.Equal("NormalAttack/B", ability.GetStepMessage(StepType.HealInfo)!.GetAbilityPath());
        // The root has this ability type itself, but a search covers what is inside a group and
        // not the group.
        Assert.Null(root.GetGroupMessage(ActiveAbilityType.NormalAttack));
        Assert.Single(root.GetStepMessagesRecursively(StepType.UnitDamaged, (EntityId)5));
        Assert.Empty(root.GetStepMessagesRecursively(StepType.UnitDamaged, (EntityId)6));

        // Only the direct predecessor counts: the attack stands before the loot, a step stands
        // before the attack, and nothing stands before the first message.
        Assert.Same(attack, root.GetGroupMessageRightBeforeMessage(root.Messages[2]));
        Assert.Null(root.GetGroupMessageRightBeforeMessage(root.Messages[2], group => group.Type == GroupType.Damage));
        Assert.Null(root.GetGroupMessageRightBeforeMessage(root.Messages[1]));
        Assert.Null(root.GetGroupMessageRightBeforeMessage(root.Messages[0]));

        // With a type given, a group is a root if no group around it has that type. B lies in the
        // outer ability, two levels up, so it is no root for Ability_Power.
        Assert.True(root.IsRoot() && attack.IsRoot(GroupType.Attack) && ability.IsRoot(GroupType.Damage));
        Assert.False(attack.IsRoot() || ability.IsRoot(GroupType.Ability_Power));
    }

    [Fact]
    public void PlayingMovesTheCursorsOfAllGroupsAround()
    {
        var root = Tree();
        var steps = root.GetStepMessagesRecursively(constraint: null);
        foreach (var step in steps.Where(step => step.Type != StepType.HealInfo)) step.SetExecuted();
        // The attack stays next because its heal is still open, and the loot behind it has been
        // played, so one message remains.
        Assert.Same(root.Messages[1], root.GetNext().Value);
        Assert.Equal(1, root.RemainingCount());
        // The heal comes last in level order. Playing it completes B, the attack and the root in
        // turn.
        steps[^1].SetExecuted();
        Assert.True(root.WasExecuted);
        Assert.False(root.GetNext().HasValue());
    }

    [Fact]
    public void SkippingAndRemovingKeepTheCursor()
    {
        var root = Tree();
        var attack = root.Messages[1].Group!;
        // The attack holds two messages, the damage and ability B, so two skips exhaust it. The
        // root's own cursor stays on its first message.
        attack.SkipNextMessage();
        attack.SkipNextMessage();
        Assert.True(attack.WasExecuted);
        Assert.Same(root.Messages[0], root.GetNext().Value);
        root.SkipNextMessage();
        root.SkipNextMessage();
        var next = root.GetNext().Value;
        // Removal moves the loot from index 2 to 1, yet the cursor must still give the same
        // message.
        root.Remove(attack);
        Assert.Same(next, root.GetNext().Value);
    }

    [Fact]
    public void ReadsTheTilesOfAUnit()
    {
        var step = new StepMessage(null, None, StepType.AddUnit, new() { [TagKey.Unit_Foot_Tile_Id_3] = 8, [TagKey.Unit_Foot_Tile_Id_1] = 9, [TagKey.Amount] = 7 });
        // Tiles follow the number in the tag and not insertion; the missing second tile leaves no
        // gap, and other tags are ignored.
        Assert.Equal([(EntityId)9, (EntityId)8], step.ParseUnitFeetTileIds());
    }
}
