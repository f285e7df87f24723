/*
 * Tells the base converter how to find the class of a message in JSON: the field that holds the
 * type name, the table from names to types, and a default type.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// The keys are the class names themselves, for example "EndTurnMessage". Renaming a message class
/// therefore changes its key, and recordings with the old name no longer match it. A type listed
/// twice makes ToDictionary throw when the table is built.
/// </summary>
public sealed class InputMessageConverter : ATypeToClassJsonConverter<IInputMessage>
{
    // The known message types. MachineDamageMessage is missing, because only test scenes send it, and it is never recorded.
    private static readonly Dictionary<string, Type> _types = new Type[]
    {
        typeof(AddUnitMessage), typeof(RemoveUnitMessage), typeof(MoveUnitMessage), typeof(PickUnitMessage), typeof(ActiveAbilityMessage),
        typeof(AbilityDamageMessage), typeof(DirectDamageMessage), typeof(FleeMessage), typeof(StartBattleMessage), typeof(EndTurnMessage),
        typeof(StartTurnMessage), typeof(SurrenderMessage), typeof(FinishUnitTurnMessage), typeof(AddTileEffectMessage),
        typeof(RemoveTileEffectMessage), typeof(KillUnitMessage), typeof(ResurrectUnitMessage), typeof(ModifyStatMessage),
        typeof(ResetActiveAbilityMessage), typeof(TestContainerMessage), typeof(AiContainerMessage), typeof(ExternalPlayerMessage),
        typeof(StartingActionContainerMessage), typeof(AddUnitBonusMessage), typeof(EmptyMessage), typeof(AddMachineMessage),
        typeof(DestroyMachineMessage), typeof(SetAmmoMessage), typeof(SkipToNextWaveMessage), typeof(RerollDraftOptionMessage),
        typeof(CheatReinforcementMessage), typeof(CheatMoveUnitMessage), typeof(CheatTransformUnitRarityMessage),
    }.ToDictionary(type => type.Name);

    protected override string TypeFieldName => "Name";
    protected override IReadOnlyDictionary<string, Type> Types => _types;
    protected override Type DefaultType => typeof(EmptyMessage);
}
