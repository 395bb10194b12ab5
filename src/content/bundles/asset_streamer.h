#pragma once
// Keeps the objects of a long list in the scene only around the place where the player looks: the chapters of a map,
// the creatures of a carousel. Who owns the list adds a request for each place, says where to begin, and then moves the
// window step by step. What enters it is loaded, what leaves it goes, with its bundle.
//
//   for (const Chapter& chapter : chapters)
//       streamer->AddStreamingRequest({.Index = chapter.number,
//                                      .AssetPath = chapter.path,
//                                      .BundleName = chapter.bundle,
//                                      .RequestCompletedEvent = [this](const auto& e) { Place(e.LoadedInstance); }});
//   streamer->StartingIndex = 3;
//   co_await streamer->Initialise(false);
//   streamer->MoveUpOrderedList();

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/scene.h"
#include "engine/scene/reference.h"

namespace game {

class AssetStreamer;
class AssetStreamingRequest;

struct AssetStreamEventArgs {
    AssetStreamingRequest& StreamingRequest;
    engine::Object* LoadedInstance = nullptr;  // null when there is none, or not any more
    bool AssetAlreadyLoaded = false;
};
using AssetStreamEvent = std::function<void(const AssetStreamEventArgs& e)>;

// What stands at one place of the list.
struct StreamedAsset {
    int Index = 0;  // its place
    std::string AssetPath, BundleName;
    bool IsScene = false;  // else a template

    engine::Ref<engine::Object> Parent;  // of the copy of a template
    engine::Vec3 LocalPosition;          // added to its own
    engine::Quaternion LocalRotation;

    AssetStreamEvent RequestStartedEvent, RequestCompletedEvent, RequestDeletedEvent, StreamedObjectDeletedEvent;
    bool AllowAssetRefHandling = true;  // the asset is returned with the object; else by its owner
};

class AssetStreamingRequest final : public StreamedAsset, public std::enable_shared_from_this<AssetStreamingRequest> {
public:
    AssetStreamingRequest(StreamedAsset asset, AssetStreamer* owner);

    engine::Ref<engine::Object> InstantiatedObject;  // of a scene, its first object
    bool IsAssetStreamed = false;                    // the asset has been loaded
    bool StreamingRequestInUse() const { return IsAssetStreamed || is_busy_; }

    // Over when the object is there, or can't be had.
    engine::Async<void> StreamAsync();
    engine::Async<void> DeleteObjectAsync();
    void DeleteRequest();  // leaves the list
    engine::Async<void> ReplaceAssetAsync(std::string newAssetPath, bool streamNewAsset);
    void ChangeIndex(int newIndex);

private:
    engine::Async<void> StreamTemplate(int attempt);
    engine::Async<void> StreamScene(int attempt);
    void Arrive(engine::Object* object);
    void Raise(const AssetStreamEvent& event, engine::Object* object = nullptr, bool was_there = false);

    engine::Ref<AssetStreamer> OwningStreamer;
    engine::Ref<engine::Scene> scene_;
    bool is_busy_ = false;
    int attempt_ = 0;  // what comes for an earlier one isn't wanted any more
};

class AssetStreamer final : public engine::Component {
public:
    using Request = std::shared_ptr<AssetStreamingRequest>;

    int StartingIndex = 0;
    int WindowSize = 2;  // places on each side of the current one
    int CurrentIndex = 0;
    bool Initialising = false, IsInitialised = false;

    Request AddStreamingRequest(StreamedAsset asset);
    void RemoveAssetStreamingRequest(const AssetStreamingRequest* request);
    const std::vector<Request>& OrderedStreamRequests() const { return requests_; }
    void SortStreamingAssetList();

    // Over when all that is around the first place is there. Looping: behind the last one comes the first.
    engine::Routine Initialise(bool forLooping);
    void MoveUpOrderedList();
    void MoveDownOrderedList();
    void MoveUpOrderedListLooped();
    void MoveDownOrderedListLooped();
    engine::Routine CleanUpStreamer();  // and the list is empty

    void FreeAssetsSoon() { ResourceCleanupPending = true; }

    void Update() override;
    void OnDestroy() override;

    DESCRIBE(AssetStreamer, base(engine::Component), fields(StartingIndex, WindowSize))

private:
    int Count() const { return int(requests_.size()); }
    int Wrapped(int index) const;
    bool IsAllInWindow() const;
    void CalculateBoundingIndices(bool looped);
    std::vector<int> PlacesAround(bool looped) const;  // in the order in which they load
    void StartAt(int index);
    void DeleteAt(int index);
    engine::Routine FreeAssets();

    std::vector<Request> requests_;   // by their places
    int LowIndex = 0, HighIndex = 0;  // the window, both included
    bool CleanUpInProgress = false;
    bool ResourceCleanupPending = false;
    engine::TaskHandle ResourceCleanupTask;
};

}  // namespace game
