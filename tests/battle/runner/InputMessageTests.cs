/*
 * Pins down the JSON text of input messages, how unknown or incomplete text is read, and how
 * messages print. The expected texts are compared character by character, so renaming or
 * reordering a member, or renumbering an enum, shows up here.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle.Tests;

public class InputMessageTests
{
    /// <summary>
    /// Enums are written as numbers, as with Flame, which becomes 3. A wrapped message carries its
    /// own Name inside the outer one, while an EmptyMessage has none and is just "{}".
    /// </summary>
    public static TheoryData<IInputMessage, string> Written => new()
    {
        { new MoveUnitMessage((EntityId)12, [new(3, 4)], false), """{"Name":"MoveUnitMessage","UnitId":12,"UnitFeetPositions":[{"Column":3,"Row":4}],"SkipFlags":false}""" },
        { new EmptyMessage(), "{}" },
        {
            new AbilityDamageMessage { Damage = 2, DamageProfile = DamageProfileType.Flame },
            """{"Name":"AbilityDamageMessage","CasterId":0,"TargetId":0,"Damage":2,"DamageProfile":3,"Hits":0}"""
        },
        { new FleeMessage { ActorId = (EntityId)1 }, """{"Name":"FleeMessage","ActorId":1,"attackingUnitId":0}""" },
        {
            new AddUnitMessage("u", (PlayerId)1, 2, 3) { OverrideStats = [new(StatType.Health, StatPart.Maximum, 5)] },
            """{"Name":"AddUnitMessage","UnitId":"u","PlayerId":1,"UnitFeetPositions":[{"Column":2,"Row":3}],"SpawnSource":0,"ParentId":0,"IsBoss":false,"OverrideStats":[{"Stat":{"Type":5,"Part":2},"Value":5,"IsModifiable":false,"EntityId":null}],"ExecuteInPhase":false}"""
        },
        {
            new ResurrectUnitMessage { AbilityType = TriggeredAbilityType.Guard },
            """{"Name":"ResurrectUnitMessage","AbilityType":{"ActiveAbility":null,"TriggeredAbility":33},"HealType":0,"UnitId":0,"TileId":0,"Health":0}"""
        },
        {
            new ExternalPlayerMessage(new SurrenderMessage((EntityId)3)),
            """{"Name":"ExternalPlayerMessage","Message":{"Name":"SurrenderMessage","PlayerId":3}}"""
        },
    };

    [Theory, MemberData(nameof(Written))]
    public void JsonForm(IInputMessage message, string json)
    {
        // Both ways of writing must agree. The text is then read back and written again, which
        // compares the contents without needing equality on messages.
        Assert.Equal(json, Json.SerializeObject(message));
        Assert.Equal(json, JsonConvert.SerializeObject(message, new InputMessageConverter()));
        var read = Json.DeserializeObject<IInputMessage>(json, "message");
        Assert.IsType(message.GetType(), read);
        Assert.Equal(json, Json.SerializeObject(read));
    }

    /// <summary>
    /// No name, an unknown name and a name in the wrong case all give an EmptyMessage instead of an
    /// exception. Case matters: "endTurnMessage" isn't taken for EndTurnMessage.
    /// </summary>
    [Theory]
    [InlineData("""{"UnitId":1}""")]
    [InlineData("""{"Name":"MachineDamageMessage","Hits":1}""")]
    [InlineData("""{"Name":"endTurnMessage"}""")]
    public void AnUnknownMessageIsEmpty(string json) => Assert.IsType<EmptyMessage>(Json.DeserializeObject<IInputMessage>(json, "message"));

    [Fact]
    public void MissingMembersKeepTheirDefaults()
    {
        // Only CasterId is given, so the policy, target and ability checked below come from
        // defaults; the missing target prints as NO_ENTITY.
        var message = (ActiveAbilityMessage)Json.DeserializeObject<IInputMessage>("""{"Name":"ActiveAbilityMessage","CasterId":4}""", "message")!;
        Assert.Equal(InvalidTargetPolicy.Error, message.InvalidTargetPolicy);
        Assert.Equal("AiContainerMessage(ActiveAbilityMessage(CasterId: 4, TargetId: NO_ENTITY, Ability: None))", new AiContainerMessage(message).ToString());
        Assert.Equal("MoveUnitMessage(UnitId: 2, To: 3/4, SkipFlags: True)", new MoveUnitMessage((EntityId)2, [new(3, 4)], true).ToString());
    }
}
