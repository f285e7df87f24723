/*
 * Adds the battle end menu, which is null unless set during construction.
 */
#nullable disable annotations
namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<BattleEndScreen> kalnBattleEnd { get; init; }
}
