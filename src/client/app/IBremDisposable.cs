namespace KalnClient;

/// <summary>Is let go of by the loader on the way to another scene.</summary>
public interface IBremDisposable
{
    void Dispose();
}
