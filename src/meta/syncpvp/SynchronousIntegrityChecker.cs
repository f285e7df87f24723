using System.Text;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Sums up what a battle tells between two actions, so that two devices can compare it.</summary>
public class SynchronousIntegrityChecker : IStreamCacheListener
{
    private readonly StringBuilder _deltaChanges = new();

    public void OnStreamCacheLineAdded(string line) => _deltaChanges.Append(line);
    public void OnStreamCacheRootGroupFinished(string group) { }

    /// <summary>Begins anew.</summary>
    public string CalculateHash()
    {
        var hash = Md5.CreateMd5(_deltaChanges.ToString());
        Clear();
        return hash;
    }

    public void Clear() => _deltaChanges.Clear();
}
