/*
 * Picks the store and review links by the package id of the running program: two ids get the
 * playstore links, any other id the gplaystore ones.
 */
#include "data/GameConstantUtils.h"
#include "engine/Device.h"

// The same game is also published under another name.
static bool IsSisterProduct()
{
    const std::string package = Device::PackageId();
    return package == "com.ferrowisp.bramlow" || package == "com.ferrowisp.rudovazudi";
}

const std::string& GameConstantUtils::GetStoreLink() { return IsSisterProduct() ? ConstantInfo().playstoreLink : ConstantInfo().gplaystoreLink; }
const std::string& GameConstantUtils::GetStoreReviewLink()
{
    return IsSisterProduct() ? ConstantInfo().playstoreReviewLink : ConstantInfo().gplaystoreReviewLink;
}
