using KalnMeta;

namespace KalnClient;

public sealed partial class ShowUnlockUnitScreenCommand
{
    /// <summary>A hero who waits to be introduced.</summary>
    public struct UnitInfo
    {
        public IUnitModel Unit;
    }
}
